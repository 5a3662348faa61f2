/*
 * Holds the catalogue of German and English texts against the tables and the source code that use
 * it. The catalogue is read once through the tool in tools/texts.mjs; the tests then collect the
 * keys the program's tables imply and report those without words, and check wording, quotation
 * marks and line counts. The last two tests turn to the tool itself, with a temporary catalogue
 * and a made-up piece of source.
 */
import { deepEqual, throws } from 'node:assert/strict'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { test } from 'node:test'
import { pathToFileURL } from 'node:url'
import { FORMS } from '../../src/common/editor/doc'
import { listNamed } from '../../src/common/export'
import { COMMANDS, TAKEN } from '../../src/common/keys'
import { PANEL_OWN } from '../../src/common/panels'
import { DEFAULTS } from '../../src/common/settings'
import { ROLES } from '../../src/common/tree/roles'
import { TYPESET, typesetGroups, typesetOf } from '../../src/common/typeset'
import {
  BOOK_CATEGORIES, CHAPTER_HEADS, CHECK_KEYS, COUNT_STYLES, LANGUAGES, PAGE_FORMATS, PAGE_NUMBERS, PARAGRAPHS, TEMPLATES, TYPING_KEYS,
} from '../../src/common/volume'

type Rows = Record<string, { de: string, en: string }>
/**
 * The import below takes a computed address, so the compiler cannot infer the module's shape and
 * it is declared by hand.
 */
interface Tool {
  readTexts: (folder: string) => Rows
  missingTexts: (root?: string) => string[]
  textsIn: (source: string, groups: Set<string>) => Record<'keys' | 'patterns', Set<string>>
}
/**
 * Both paths are resolved from the working directory, so the tests must be started at the root of
 * the project. The file URL is needed because a bare Windows path is not a valid import specifier.
 */
const { readTexts, missingTexts, textsIn }: Tool = await import(pathToFileURL(resolve('tools/texts.mjs')).href)
const rows = readTexts('src/texts')

test('every text the code asks for stands in the catalogue', () => deepEqual(missingTexts(), []))

test('a list has its place in an empty document of any name the program gives it', () => {
  // Puts both languages of each key through listNamed and collects the answers in a set. A set of
  // one therefore proves that every wording leads to the same list.
  const named = (keys: readonly string[]) => new Set(keys.flatMap(key => Object.values(rows[key]).map(listNamed)))
  deepEqual(named(['template.doc.contents', 'export.contentsHead']), new Set(['contents']))
  deepEqual(named(['template.doc.sources', ...TYPESET.sourcesTitle.items!.map(item => `set.sourcesTitle.${item}`)]), new Set(['sources']))
  deepEqual(named(['template.doc.intro', 'tree.newChapter']), new Set([null]))
})

test('everything the tables list has its words', () => {
  // Choices whose values are not listed as items in TYPESET.
  const OWN: Record<string, readonly string[]> = { chapterHead: CHAPTER_HEADS, countStyle: COUNT_STYLES, paragraphs: PARAGRAPHS }
  const typeset = (['book', 'binder'] as const).flatMap(kind => typesetGroups(kind).flatMap(({ id }) => [
    `set.group.${id}.head`, `set.group.${id}.hint`,
    ...typesetOf(id, kind).flatMap(key => {
      // The three heading levels share one label: a key of the form h2Size asks for set.hSize. The
      // choices below keep the full key.
      const label = `set.${key.replace(/^h[1-3](?=[A-Z])/, 'h')}`
      const items = key === 'pageNumbers' ? PAGE_NUMBERS[kind] : TYPESET[key].items ?? OWN[key] ?? []
      const { unit } = TYPESET[key]
      // A factor is a bare number and needs no word for its unit.
      return [label, `${label}.hint`, ...items.map(item => `set.${key}.${item}`), ...unit && unit !== 'factor' ? [`unit.${unit}`] : []]
    }),
  ]))
  // Sizes and places of windows and columns take no step back, so nothing ever names them.
  const unnamed = /^(format|setupDone|.*Size|dialogRows|.*Width|.*Place|lastView)$/
  // Gathers every key the tables lead to. A taken key without its own label borrows a command's,
  // with a final 2 removed, so that redo2 would ask for set.key.redo.
  const wanted = [
    ...typeset,
    ...COMMANDS.flatMap(({ id, group }) => [`set.key.${id}`, `set.group.keys.${group}`]),
    ...TAKEN.map(({ id, label }) => label ?? `set.key.${id.replace(/2$/, '')}`),
    ...Object.keys(DEFAULTS).filter(key => !unnamed.test(key)).map(key => `set.${key}`),
    ...PANEL_OWN.flatMap(({ value: { label, about } }) => [label, about]),
    ...FORMS.flatMap(form => [`insert.${form}`, `insert.also.${form}`]),
    ...ROLES.map(role => `role.${role}`),
    ...Object.values(PAGE_FORMATS).flat().map(format => `set.pageFormat.${format}`),
    ...LANGUAGES.map(tag => `set.language.${tag}`),
    ...BOOK_CATEGORIES.map(id => `set.part.${id}`),
    ...TYPING_KEYS.flatMap(key => [`set.${key}.hint`, `set.${key}.typed`]),
    ...CHECK_KEYS.flatMap(key => [`set.${key}.hint`, `set.${key}.marked`]),
    ...Object.entries(TEMPLATES).flatMap(([id, template]) => [`set.template.${id}`, ...(template?.docs ?? []).map(doc => `template.doc.${doc.id}`)]),
  ]
  // Lists the keys that are missing or empty in either language, so a failure names them.
  deepEqual([...new Set(wanted)].filter(key => !rows[key]?.de || !rows[key].en), [])
})

test('each language keeps its own quotation marks and key names', () => {
  // Splitting gives one more than the number of marks, which cancels out when two counts are
  // compared.
  const count = (text: string, mark: string) => text.split(mark).length
  // The German closing mark is the English opening one, so it cannot simply be banned from either
  // language. The counts of opening and closing marks are compared instead.
  deepEqual(Object.entries(rows).filter(([, { de, en }]) =>
    count(de, '„') !== count(de, '“') || de.includes('”') || /\bCtrl\b/.test(de) ||
    count(en, '“') !== count(en, '”') || en.includes('„') || /\bStrg\b/.test(en)).map(([key]) => key), [])
})

test('the sample texts of the volume dialog have the form its sheets are cut from', () => {
  const lines = { sheetText: 11, sheetChapter: 1, sheetLone: 1, sheetSorts: 4, sheetNotes: 1, sheetTable: 9, sheetOutline: 4, sheetSource: 5, sheetSources: 3 }
  // A binder has its own sample texts, with six lines instead of eleven for sheetText. Keys
  // without a row are skipped below, since not every sample needs a binder version.
  const kinds = ['', '.binder'].flatMap(kind => Object.entries(lines).map(([key, count]) =>
    [`dialog.book.${key}${kind}`, key === 'sheetText' && kind ? 6 : count] as const))
  deepEqual(kinds.filter(([key, count]) => rows[key] && [rows[key].de, rows[key].en].some(text => text.split('\n').length !== count)), [])
  // Each of the three lines is a source with five fields between bars.
  for (const text of Object.values(rows['dialog.book.sheetSources'])) deepEqual(text.split('\n').map(line => line.split('|').length), [5, 5, 5])
})

test('a catalogue at odds with itself is refused', t => {
  const folder = mkdtempSync(join(tmpdir(), 'texts-'))
  t.after(() => rmSync(folder, { recursive: true }))
  const both = '{ "de": "Ja", "en": "Yes" }'
  // Each catalogue breaks one rule. The repeated key has to be noticed in the raw text, because
  // JSON.parse silently keeps the last of two equal keys.
  for (const [file, fault] of [
    ['{ "menu.a": { "de": "Ja" } }', /menu\.a has no text in en/],
    ['{ "menu.a": { "de": "{count} Wörter", "en": "{words} words" } }', /menu\.a has other placeholders/],
    [`{ "tree.a": ${both} }`, /tree\.a stands in menu\.json/],
    [`{\n"menu.a": ${both},\n"menu.a": ${both}\n}`, /menu\.a stands twice/],
    [`{ "menu.a.binder": ${both} }`, /menu\.a\.binder words a text that is not there/],
  ] as const) {
    writeFileSync(join(folder, 'menu.json'), file)
    throws(() => readTexts(folder), fault)
  }
})

test('what code asks for is found in its lookups, tables, markup and built keys', () => {
  // The escaped backquotes and dollar signs keep the inner templates as plain text for the
  // scanner.
  const source = `
    t('nogroup.word'); tk(\`menu.open\`, { name }); showStrip("strip.gone")
    const ROW = { label: one ? 'menu.one' : 'menu.many', file: 'menu.json', hears: 'strip.onPaint', place: 'tree.chapter' }
    t(\`menu.\${id}.tip\`); t('strip.' + code)
    <b data-t="tree.label" data-t-title="tree.tip"></b>`
  const { keys, patterns } = textsIn(source, new Set(['menu', 'strip', 'tree']))
  // 'menu.json', 'strip.onPaint' and 'tree.chapter' begin with a known group but are no texts, so
  // they must not turn up. 'nogroup.word' counts despite its unknown group, because it is passed
  // straight to t.
  deepEqual([...keys].sort(), ['menu.many', 'menu.one', 'menu.open', 'nogroup.word', 'strip.gone', 'tree.label', 'tree.tip'])
  // The part of a key known only at run time becomes a star.
  deepEqual([...patterns].sort(), ['menu.*.tip', 'strip.*'])
})
