import { test } from 'node:test'
import { deepEqual, equal, ok, throws } from 'node:assert/strict'
import {
  breakName, itemKey, lookRows, rowOk, sourcesTitleKey, TYPESET, TYPESET_GROUPS, TYPESET_KEYS, typesetDefault,
  typesetFace, typesetForBuild, typesetInto, typesetItems, typesetLaid, typesetNow, typesetOf, typesetOk,
} from '../../../src/common/typeset'
import type { TypesetKey } from '../../../src/common/typeset'

test('the table holds together', () => {
  equal(TYPESET_KEYS.length, 96)
  equal(TYPESET_KEYS.filter(key => TYPESET[key].pours).length, 70)
  // These counts add up to 96, the number of keys, so a row moved to another group changes two of
  // them and a new row changes one as well as the total above.
  deepEqual(TYPESET_GROUPS.map(group => TYPESET_KEYS.filter(key => TYPESET[key].group === group.id).length),
    [6, 5, 7, 9, 5, 6, 4, 6, 1, 3, 9, 3, 16, 4, 4, 6, 2])
  for (const key of TYPESET_KEYS) {
    const row = TYPESET[key]
    const defaults = [row.def, row.binder].filter(value => value !== undefined)
    // A number has exactly one source for its default: a fixed value, or one of the three ways of
    // reckoning it. Two sources would leave open which one wins.
    if (row.kind === 'num') equal([row.def, row.share, row.ofSize, row.ofLine].filter(value => value !== undefined).length, 1, key)
    // A fixed default, for books or for binders, is there exactly when the row is neither the
    // volume's own nor reckoned. A default on an own row would fail here.
    equal(defaults.length > 0, !row.own && row.share === undefined && row.ofSize === undefined && row.ofLine === undefined, key)
    for (const value of defaults) ok(rowOk(row, value), `${key} ${value}`)
  }
})

test('a value fits its row or not', () => {
  // Limits are inclusive, so 48 fits and 48.01 doesn't, and numbers are never read from strings.
  // outlineDepth goes the other way: it is a choice among strings, so '3' fits and the number 3
  // doesn't. The value 'book' suits a heading's font but not the book's own font, which would then
  // refer to itself.
  const cases: [TypesetKey, unknown, boolean][] = [
    ['spread', 1, false], ['headSize', 48, true], ['headSize', 48.01, false], ['headSize', '19', false], ['headSize', NaN, false],
    ['dropLines', 2.5, true], ['ruleForm', 'blank', false], ['outlineDepth', '3', true], ['outlineDepth', 3, false],
    ['chapterHead', 'title', false], ['bookFont', 'book', false], ['headFont', 'book', true], ['headFont', '', false],
    ['bookFont', 'x'.repeat(129), true], ['bookFont', 'x'.repeat(130), false],
  ]
  for (const [key, value, fits] of cases) equal(rowOk(TYPESET[key], value), fits, `${key} ${value}`)
})

test('reckoned defaults follow the type size and the leading', () => {
  // Each row: a book at 10 pt, a binder at 12 pt, a book at 14 pt, all on a leading of 1.7.
  const cases: Partial<Record<TypesetKey, [number, number, number]>> = {
    headBelow: [9.6, 11.5, 13.4], countGap: [3, 3.6, 4.2], dropGap: [0.4, 0.4, 0.5], footSize: [8.5, 9, 11.9], footRoom: [6, 7.2, 8.4],
    footBelow: [1.7, 1.8, 2.4], sourcesSize: [10, 12, 14], sourcesHang: [7.1, 8.5, 9.9], sourcesGap: [2.1, 2.5, 3], indent: [4.9, 5.9, 6.9],
    paraGap: [3, 3.6, 4.2], h1Size: [15, 18, 21], h2Size: [12.5, 15, 17.5], h3Size: [10.8, 13, 15.1], h1Above: [10.8, 13, 15.1],
    h2Above: [8.4, 10.1, 11.8], h3Above: [6, 7.2, 8.4], h1Below: [1.8, 2.2, 2.5], h2Below: [1.8, 2.2, 2.5], h3Below: [1.8, 2.2, 2.5],
    listIndent: [5.3, 6.4, 7.4], listGap: [1.2, 1.4, 1.7], quoteIndentLeft: [7.1, 8.5, 9.9], quoteIndentRight: [7.1, 8.5, 9.9],
    quoteSize: [9.2, 11, 12.9], quoteRule: [2, 2.4, 2.8], tablePad: [1.4, 1.7, 2], tableAbove: [3.6, 4.3, 5], tableBelow: [3.6, 4.3, 5],
    ruleAbove: [3, 3.6, 4.2], ruleBelow: [3, 3.6, 4.2],
  }
  // Guards the list itself: a row dropped from the cases by accident would otherwise go unnoticed.
  equal(Object.keys(cases).length, 31)
  for (const [key, wanted] of Object.entries(cases)) {
    // The last call passes null as the width, which these rows don't need. footBelow shows a
    // default that follows another one: it is a fifth of footSize, so a binder's 9 gives 1.8, not
    // the 2 that scaling 1.7 by the type size would give.
    deepEqual([typesetDefault(key), typesetDefault(key, 'binder'), typesetDefault(key, 'book', null, { bookSize: 14 })], wanted, key)
  }
  // The inner margin is 0.119 of the width and runGap half of that, both rounded to tenths: 170 mm
  // gives 20.23, so 20.2, and 10.1.
  const widths = { 118: [14, 7], 127: [15.1, 7.6], 140: [16.7, 8.3], 152.4: [18.1, 9.1], 170: [20.2, 10.1], 210: [25, 12.5], 148: [17.6, 8.8] }
  for (const [wide, wanted] of Object.entries(widths)) deepEqual([typesetDefault('marginInner', 'book', +wide), typesetDefault('runGap', 'book', +wide)], wanted)
  equal(typesetDefault('headSize'), 19)
  equal(typesetDefault('chapterHead'), undefined)
  // A name that every object inherits must not be taken for a row.
  equal(typesetDefault('toString'), undefined)
  // Without a width there is no sensible margin, so the call fails loudly instead of answering
  // NaN.
  throws(() => typesetDefault('marginTop'), new TypeError("typesetDefault(marginTop) needs the sheet's width in mm"))
})

test('the typesetting in force: deviations that fit, else defaults', () => {
  const book = typesetNow(undefined, undefined, 170)
  // An array is no set of deviations and is passed over, so this is a binder with nothing but
  // defaults.
  const binder = typesetNow([1], 'binder', 210)
  deepEqual([Object.keys(book).length, book.marginTop, book.folioGap, book.headBelow, book.h1Size, book.bookFont], [83, 20.2, 10.1, 9.6, 15, 'merriweather'])
  deepEqual([Object.keys(binder).length, binder.marginTop, binder.bookSize, binder.footSize, binder.align, binder.runhead], [79, 25, 12, 9, 'left', 'none'])
  // bookSize 14 pulls the reckoned rows along, h2Size to 17.5 and headBelow to 13.4, while h1Size
  // keeps its stored 20. The unfit ruleForm falls back to its default. paragraphs belongs to the
  // volume and sourcesSize to binders, so neither appears for a book.
  const grown = typesetNow({ bookSize: 14, h1Size: 20, ruleForm: 'blank', paragraphs: 'space', sourcesSize: 9, junk: 1 }, 'book', 170)
  deepEqual([grown.h1Size, grown.h2Size, grown.headBelow, grown.ruleForm, grown.paragraphs, grown.sourcesSize], [20, 17.5, 13.4, 'line', undefined, undefined])
  // A refused type size must not reach the rows reckoned from it: h1Size stays at one and a half
  // times 10, not 30.
  equal(typesetNow({ bookSize: 30 }, 'book', 170).h1Size, 15)
  throws(() => typesetNow({}, 'book', NaN), /typesetDefault\(marginTop\)/)
})

/** An element as far as the typesetting reaches it. */
function element(...classes: string[]) {
  const props = new Map<string, string>()
  const names = new Set(classes)
  const attributes = new Map<string, string>()
  return {
    props, names,
    style: { setProperty: (name: string, value: string) => void props.set(name, value), removeProperty: (name: string) => props.delete(name) },
    classList: { add: (...all: string[]) => all.forEach(name => names.add(name)), remove: (...all: string[]) => all.forEach(name => names.delete(name)) },
    // Answers null for a missing attribute, as a real element does. Attributes last between calls,
    // so what one call notes on the element the next can read.
    getAttribute: (name: string) => attributes.get(name) ?? null,
    setAttribute: (name: string, value: string) => void attributes.set(name, value),
  }
}

test('the typesetting reaches an element as properties and classes, and the next call takes its own off', () => {
  const page = element('stack')
  const face = (id: string) => id === 'lora' ? 'Lora, serif' : null
  // countFont names a font that the face lookup doesn't know, and paragraphs comes in through own
  // because it is no deviation.
  const now = typesetInto(page, { ruleForm: 'stars', headFont: 'lora', countFont: 'gone/x', headTrack: -50 }, 'book', 170, { own: { paragraphs: 'indent' }, face })
  equal(now.paragraphs, 'indent')
  // Each row brings its own unit, and tracking is stored in thousandths of an em, so -50 becomes
  // -0.05em.
  const props = {
    '--margin-top': '20.2mm', '--head-size': '19pt', '--head-room': '25%', '--count-track': '0.14em', '--gutter': '0mm', '--head-track': '-0.05em',
    '--table-border': '0.045em', '--line-height': '1.7', '--drop-lines': '3', '--foot-rule-weight': '0.5pt', '--h1-size': '15pt', '--spread': 'true',
    '--runhead': 'chapter', '--paragraphs': 'indent', '--head-font': 'Lora, serif',
  }
  for (const [name, value] of Object.entries(props)) equal(page.props.get(name), value, name)
  // A font without a known face writes no property at all, neither the unknown countFont nor the
  // default book font.
  equal(page.props.has('--count-font') || page.props.has('--book-font'), false)
  ok(['stack', 'ruleForm-stars', 'spread-true', 'paragraphs-indent'].every(name => page.names.has(name)))

  // The second call gives neither stars, a heading font nor paragraphs, so their traces must go,
  // while the class stack, which the typesetting didn't set, has to stay.
  typesetInto(page, { ruleForm: 'line' }, 'book', 170, { face })
  ok(page.names.has('stack') && page.names.has('ruleForm-line') && !page.names.has('ruleForm-stars') && !page.names.has('paragraphs-indent'))
  equal(page.props.has('--head-font'), false)
})

test('the face a volume stands in', () => {
  equal(typesetFace({ bookFont: 'lora' }, 'tinos'), 'lora')
  // 'book' is no valid bookFont, so the volume's font steps in; where that too is only 'book', the
  // built-in default does.
  equal(typesetFace({ bookFont: 'book' }, 'tinos'), 'tinos')
  equal(typesetFace(null, 'book'), 'merriweather')
})

test('what may be stored, and what a kind is offered', () => {
  // Storing is stricter than reading: typesetNow skips a value that doesn't fit, but here the
  // h2Size of 0 refuses the whole set, although h1Size is fine. Keys of the other kind, own rows
  // and inherited names are refused as well.
  for (const [value, kind, fine] of [
    [{}, 'book', true], [[], 'book', false], [null, 'book', false], [{ paragraphs: 'indent' }, 'book', false], [{ sourcesSize: 12 }, 'book', false],
    [{ sourcesSize: 12 }, 'binder', true], [{ countSize: 9 }, 'binder', false], [{ constructor: 1 }, 'book', false], [{ h1Size: 20, h2Size: 0 }, 'book', false],
  ] as const) equal(typesetOk(value, kind), fine, JSON.stringify(value))
  deepEqual(typesetOf('head', 'binder'), ['headRoom', 'headSit', 'headBelow', 'chapterOpens'])
  deepEqual(typesetOf('head'), ['chapterHead', 'headRoom', 'headSit', 'headBelow', 'chapterOpens'])
  deepEqual(typesetOf('count', 'binder'), [])
  deepEqual(typesetItems('runhead'), ['none', 'chapter', 'book'])
  deepEqual(typesetItems('runhead', { spread: true }), ['none', 'chapter', 'book', 'both'])
  // Only some choices read differently on a spread: left gets a key of its own, while center and
  // both keep the plain one.
  equal(itemKey('pageNumbers', 'left', true), 'set.pageNumbers.left.spread')
  equal(itemKey('pageNumbers', 'center', true), 'set.pageNumbers.center')
  equal(itemKey('runhead', 'both', true), 'set.runhead.both')
  equal(sourcesTitleKey(typesetNow({}, 'book', 170)), 'set.sourcesTitle.bibliography')
})

test('what moves a line has another name, and nothing else', () => {
  const book = { kind: 'book', pageFormat: 'large', languages: ['de-DE'], typeset: { bookSize: 11 } }
  // Each change replaces whole fields, so a typeset has to repeat bookSize 11, or the type size
  // would change too. In the last case a second language after the first, indented paragraphs and
  // an empty chapterHead amount to what the volume had anyway.
  for (const [change, moves] of [
    [{ languages: ['en-US'] }, true], [{ pageFormat: 'digest' }, true], [{ paragraphs: 'space' }, true], [{ chapterHead: 'both' }, true],
    [{ typeset: { bookSize: 11, indent: 0 } }, true], [{ typeset: { bookSize: 11, citeStyle: 'apa' } }, true], [{ typeset: { bookSize: 11, bookFont: 'lora' } }, true],
    [{ typeset: { bookSize: 11, folioSize: 9, runhead: 'none' } }, false], [{ pageNumbers: 'left', texture: 'x', title: 'Eis', checks: { spelling: false } }, false],
    [{ languages: ['de-DE', 'en-US'], paragraphs: 'indent', chapterHead: null }, false],
  ] as const) equal(breakName(book, 'tinos') !== breakName({ ...book, ...change }, 'tinos'), moves, JSON.stringify(change))
  equal(breakName(book, 'tinos') !== breakName(book, 'lora'), true)
  // Once the volume sets its own bookFont, the font handed in no longer matters to the name.
  equal(breakName({ ...book, typeset: { bookFont: 'lato' } }, 'tinos'), breakName({ ...book, typeset: { bookFont: 'lato' } }, 'lora'))
})

test('the look of an imported heading becomes rows and is laid over what is stored', () => {
  const known = (family: string) => family === 'Lora' ? 'lora' : null
  // Sizes go to the nearest half point, 13.3 to 13.5, and a missing bold or underline is written
  // out as regular and false.
  deepEqual(Object.entries(lookRows({ size: 13.3 }, known, 'head')!), [['headSize', 13.5], ['headWeight', 'regular'], ['headUnderline', false]])
  deepEqual(lookRows({ size: 60, face: 'Lora', b: true, i: true, u: true }, known, 'head'), { headSize: 48, headFont: 'lora', headWeight: 'bold', headUnderline: true })
  equal(lookRows({ face: 'Lora' }, known, 'count'), null)
  // An imported value equal to the default is left out and takes the stored one with it: 19 is the
  // default headSize, so 22 goes too. The heading font vanishes likewise because lora is already
  // the volume's font, and the unknown key is dropped.
  deepEqual(typesetLaid({ headSize: 22, headFont: 'tinos', gone: 1, indent: 3 }, 'book', { headSize: 19, headFont: 'lora', headWeight: 'bold' }, 'lora'), { indent: 3, headWeight: 'bold' })
})

test('values of older versions keep their look', () => {
  const first = { headBelow: 1.6, indent: 1.4, h1Size: 1.5, quoteRule: 0.2, footBelow: 0.5, footLead: 1.15, spread: true, paraGap: '1' }
  // Without a version or with 1, lengths count in lines or in type sizes. headBelow 1.6 is 1.6
  // lines of 17 pt, 27.2 pt or 9.6 mm; indent 1.4 is 14 pt or 4.9 mm. Leadings and values that
  // aren't numbers pass unchanged.
  deepEqual(typesetForBuild(first, undefined, 'book'), { headBelow: 9.6, indent: 4.9, h1Size: 15, quoteRule: 2, footBelow: 1.7, footLead: 1.15, spread: true, paraGap: '1' })
  deepEqual(typesetForBuild({ headBelow: 1.6, bookSize: 12 }, 1), { headBelow: 11.5, bookSize: 12 })
  // Version 2 holds leadings in points, which are divided by their type size: 13.3 by the stored
  // 9.5 gives 1.4, and 9.8 by the default 8.5 gives 1.15.
  deepEqual(typesetForBuild({ footLead: 9.8, quoteLead: 13.3, quoteSize: 9.5, headBelow: 9 }, 2, 'book'), { footLead: 1.15, quoteLead: 1.4, quoteSize: 9.5, headBelow: 9 })
  // No ratio can be formed with a size of 0, so the leading is dropped.
  deepEqual(typesetForBuild({ footLead: 9.8, footSize: 0 }, 2), { footSize: 0 })
  // Newer values come back as the very same object, not as a copy.
  equal(typesetForBuild(first, 3), first)
  equal(typesetForBuild(null, undefined), null)
})
