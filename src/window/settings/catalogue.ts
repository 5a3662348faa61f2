/*
 * Turns what `state` and `commandsHeld` hold into the plain data the window is drawn from:
 * categories, their groups, their rows. `catalog` walks the registered entries in order and takes
 * for each either the program's own definition, looked up by id, or the rows an add-on declared,
 * reshaped into the same `Row` form. Choices, bounds, values and conditions mostly stay functions,
 * which the controls call later, so a row can follow a change without being built again. Nothing
 * is cached, so `state` and the commands must be filled before the first call.
 */
import { BOOK_FACES } from '../../common/faces'
import { TAKEN, takenLabel, type CommandGroup } from '../../common/keys'
import type { Plain } from '../../common/port'
import { ZOOM_MAX, ZOOM_MIN, ZOOM_STEP } from '../../common/zoom'
import { api, commandsHeld, number, t, themeName } from '../page'
import { lookForUpdate, resetAll, showTerms } from './acts'
import type { Category, Group, Option, Place, Row, Zone } from './row'
import { paletteShown, state } from './state'
import { effectiveOf } from './values'

// Everything the window can show. It is built afresh from what the window holds whenever it is asked for, so it always
// matches; which categories stand, and in what order, the main process decides.

/** A category of the rail as the main process registers it; an add-on's brings its owner, its title and its rows. */
interface Entry { id: string; zone: Zone; foot?: boolean; owner?: string; title?: string; rows?: Declared[] }
/**
 * A row as an add-on hands it over: data only, no functions. `addonRow` wraps the choices and
 * bounds in the functions a `Row` carries.
 */
interface Declared {
  id: string; type: Row['type']; label: string; hint?: string; group?: string; default: Plain
  options?: readonly Option[]; offer?: readonly number[]; min?: number; max?: number
}

/** The categories of the rail, each with its groups and rows. */
export function catalog(): Category[] {
  const own = ownCategories()
  return (state.ctx.categories as unknown as Entry[]).flatMap(entry => {
    // The owner is tested before the id, so an add-on's entry never picks up one of the program's
    // own definitions, even under the same id.
    if (entry.owner) return [addonCategory(entry)]
    const made = own[entry.id]
    // The order of the spread matters. The empty `groups` gives way to those of `made` but stays
    // for a category with only a `place`, and `allRows` needs a list there. The registered id,
    // zone and foot come last and win. An id without a definition, such as `dict` with no project
    // open, yields nothing and drops out.
    return made ? [{ groups: [], ...made, id: entry.id, zone: entry.zone, foot: entry.foot === true }] : []
  })
}

/**
 * Conditions are not asked here, so a row hidden by its `when` is still in the list, and a reset
 * of everything reaches it too.
 */
export const allRows = (): Row[] => catalog().flatMap(({ groups }) => groups.flatMap(({ rows }) => rows))

// ---- What a row offers ----

const options = <V extends Plain>(values: readonly V[], label: (value: V) => string): Option[] => values.map(value => ({ value, label: label(value) }))

const modes = () => options(['light', 'dark', 'auto'], mode => t(`set.mode.${mode}`))
const themes = (): Option[] => state.palettes.map(palette => {
  const { id, light } = palette
  // The chips come from the light variant, whichever mode is on.
  return { value: id, label: themeName(palette), chips: [light.desk, light.page, light.accent] }
})
/**
 * The 1 added counts both ends: from 80 to 120 in steps of 10 would be 40 / 10 + 1 = 5 entries.
 * The range has to be a whole multiple of the step, else the length is cut to a whole number and
 * the list ends before the maximum.
 */
const scales = () => options(Array.from({ length: (ZOOM_MAX - ZOOM_MIN) / ZOOM_STEP + 1 }, (_, at) => ZOOM_MIN + at * ZOOM_STEP), value => t('zoom.value', { value }))
/** Each in its own words, so that its speaker finds it whatever the window speaks. */
const languages = () => options(state.languages, code => new Intl.DisplayNames([code], { type: 'language' }).of(code) ?? code)
const rhythms = () => options(state.ctx.backup.every, every =>
  every === 'close' ? t('set.backupEvery.close') : t('set.backupEvery.minutes', { count: number(every) }))
/**
 * These two words are also what the `when` of `backupKeep` and `backupAge` compare with; changed
 * only here, neither row would show.
 */
const sweeps = () => options(['count', 'age'], sweep => t(`set.backupSweep.${sweep}`))
const counts = () => options(state.ctx.backup.keep, count => t('set.backupKeep.value', { count: number(count) }))
const ages = () => options(state.ctx.backup.age, days => days === 365 ? t('set.backupAge.year') : t('set.backupAge.days', { count: number(days) }))

// ---- The program's own ----

/** As the licence files beside the shipped typefaces have it, each of them. */
const FONT_LICENCE = 'SIL OFL 1.1'

interface Own { groups?: Group[]; place?: Place; find?: string }

/**
 * `more` is spread last, so a caller can take back a default, as `mode` does with its hint. A row
 * made here without `plain` is also picked up by `resettable`.
 */
const app = (id: string, type: Row['type'], more: Partial<Row> = {}): Row => ({ id, scope: 'app', type, hint: true, ...more })
const shown = (id: string, value: string, more: Partial<Row> = {}): Row => ({ id, type: 'info', plain: true, value: () => value, ...more })
/**
 * `actionControl` calls `does` with the pressed button, which `lookForUpdate` needs to disable it
 * while it asks.
 */
const act = (id: string, does: Row['act']): Row => ({ id, type: 'action', plain: true, hint: true, act: does })
/**
 * Having an `act` makes `pathControl` put an action button beside the field instead of the folder
 * picker, and `readOnly` keeps the field from ever committing.
 */
const folder = (id: string, dir: string): Row =>
  ({ id, type: 'path', plain: true, readOnly: true, value: () => dir, act: () => api.showInFolder(dir) })

function ownCategories(): Record<string, Own> {
  // These are read once per build, so a new context shows only after the next call of `catalog`;
  // the `when` functions below read `state` each time they are asked.
  const { project, backup, appDir, version, updates } = state.ctx
  return {
    ui: {
      groups: [
        {
          id: 'colors',
          rows: [
            app('theme', 'select', { options: themes, value: () => paletteShown()?.id }),
            app('mode', 'segment', { options: modes, hint: false }),
          ],
        },
        { id: 'size', rows: [app('uiScale', 'select', { options: scales })] },
      ],
    },
    writing: {
      groups: [
        { id: 'typing', rows: ['quotes', 'dash', 'bullets', 'numbers', 'rule', 'correct'].map(id => app(id, 'switch')) },
        { id: 'check', rows: [app('spelling', 'switch'), grammarRow(), ...addonChecks()] },
      ],
    },
    langs: { place: 'languages', groups: [{ id: 'interface', rows: [app('lang', 'select', { options: languages })] }] },
    fonts: { place: 'fonts' },
    keys: { find: 'set.keys', groups: shortcuts() },
    paths: {
      groups: [
        { id: 'newProjects', rows: [app('newProjectDir', 'path', { plain: true, nullable: true })] },
        { id: 'appData', rows: [folder('appDir', appDir)] },
      ],
    },
    backup: {
      groups: [
        {
          id: 'backup',
          rows: [
            app('backup', 'switch'),
            app('backupEvery', 'select', { options: rhythms }),
            app('backupDir', 'path', { plain: true, nullable: true }),
            // It copies the open project; before any is opened there is none.
            { ...act('backupNow', () => api.backup.now()), when: () => Boolean(state.stored.lastPlace.project) },
          ],
        },
        {
          id: 'backupFormats',
          rows: [app('backupMarkdown', 'switch'), app('backupText', 'switch'), app('backupSay', 'switch')],
        },
        {
          id: 'backupTidying',
          rows: [
            app('backupTidy', 'switch'),
            app('backupSweep', 'select', { options: sweeps }),
            app('backupKeep', 'number', {
              options: counts, bounds: () => [backup.keepMin, backup.keepMax], hintValues: { low: number(backup.keepMin), high: number(backup.keepMax) },
              // Asked again whenever the rows are brought up to date, so a new `backupSweep` swaps
              // this row for `backupAge` without a rebuild.
              when: () => effectiveOf('backupSweep') === 'count',
            }),
            app('backupAge', 'select', { options: ages, when: () => effectiveOf('backupSweep') === 'age' }),
          ],
        },
      ],
    },
    about: {
      groups: [
        { id: 'program', rows: [shown('version', version), { ...act('update', lookForUpdate), hint: updates }] },
        { id: 'terms', rows: [act('terms', showTerms)] },
        {
          id: 'fonts',
          rows: [
            shown('fontRoboto', FONT_LICENCE),
            ...Object.keys(BOOK_FACES).map(face => shown(`font-${face}`, FONT_LICENCE, { label: `tool.font.${face}` })),
          ],
        },
        { id: 'reset', rows: [act('resetAll', () => resetAll(resettable()))] },
      ],
    },
    ...(project ? {
      project: {
        groups: [
          {
            id: 'details',
            rows: [
              { id: 'name', scope: 'project', type: 'text', plain: true, required: true, hint: true },
              { id: 'author', scope: 'project', type: 'text', plain: true },
            ],
          },
          { id: 'folder', rows: [folder('projectDir', project.dir)] },
        ],
      },
      dict: { place: 'dictionary' },
      waved: { place: 'waved' },
      sources: { place: 'sources' },
    } satisfies Record<string, Own> : {}),
  }
}

/** What falls back with a reset of everything: every row with a default, the manuscript's face, and the two maps. */
const resettable = (): string[] =>
  [...allRows().filter(({ scope, plain }) => scope === 'app' && !plain).map(({ id }) => id), 'bookFont', 'keys', 'checks']

/** A switch once the grammar lies on this machine; until then the row only offers to fetch it. */
const grammarRow = (): Row => app('grammar', 'grammar', state.grammar.has ? {} : { hint: 'set.grammar.hintOff', plain: true })

/**
 * Only checks with an owner get a row here. They have a scope of their own, so `resettable`
 * reaches them through the map `checks`, not by row id.
 */
const addonChecks = (): Row[] => state.checks.filter(({ owner }) => owner).map(({ id, label, title }) =>
  ({ id, scope: 'check', type: 'switch', text: String(label ?? id), hint: 'set.addonCheck.hint', hintValues: { name: String(title ?? '') } }))

function shortcuts(): Group[] {
  // Commands of add-ons are left out even where their group matches, else they would stand twice:
  // here and under their owner's heading.
  const settable = (group: CommandGroup): Row[] => commandsHeld.filter(command => command.group === group && !command.owner)
    .map(command => ({ id: command.id, scope: 'keys', type: 'keys', label: `set.key.${command.id}`, command }))
  // Commands without an owner flatten to nothing, and the set keeps the order of first appearance:
  // owners b, a, b give b, a.
  const owners = [...new Set(commandsHeld.flatMap(({ owner }) => owner ?? []))]
  return [
    ...(['window', 'chapter', 'text', 'go'] as const).map(group => ({ id: `keys.${group}`, rows: settable(group) })),
    ...owners.map((owner): Group => {
      // Never empty, since the owner was taken from this same list; the title can therefore be
      // read from the first command.
      const commands = commandsHeld.filter(command => command.owner === owner)
      return {
        id: `keys.addon.${owner}`, title: commands[0].title ?? owner,
        rows: commands.map(command => ({ id: command.id, scope: 'keys', type: 'keys', text: command.label ?? command.id, command })),
      }
    }),
    {
      id: 'keys.fixed',
      rows: TAKEN.filter(taken => taken.group === 'fixed' && !taken.also)
        .map(taken => ({ id: `taken.${taken.id}`, type: 'keys', plain: true, taken, label: takenLabel(taken) })),
    },
  ]
}

// ---- An add-on's ----

/** An add-on's rows under its own headings; those without one form the first card. */
function addonCategory({ id, owner, zone, title, rows = [] }: Entry): Category {
  // Rows without a group count as ''. The sort is stable and only moves '' to the front: headings
  // B, none, A become '', B, A. Without rows there are no headings and so no cards.
  const headings = [...new Set(rows.map(({ group = '' }) => group))].sort((one, other) => Number(one !== '') - Number(other !== ''))
  return {
    id, zone, title,
    groups: headings.map((heading, at) => ({
      id: `${id}.${at}`, title: heading, rows: rows.filter(({ group = '' }) => group === heading).map(row => addonRow(owner!, row)),
    })),
  }
}

/**
 * The owner in front keeps ids apart when two add-ons both declare, say, `size`; `key` holds the
 * id as the add-on wrote it.
 */
const addonRow = (owner: string, { id, type, label, hint, default: fallback, options: offered, offer, min, max }: Declared): Row => {
  // Full options win over `offer`, whose bare numbers serve as values and are formatted for their
  // labels. With neither, the row gets no `options` at all, and `numberControl` then shows a field
  // without a list button.
  const choices = offered ?? (offer && options(offer, value => number(value)))
  return {
    id: `${owner}/${id}`, key: id, owner, scope: 'addon', type, text: label, default: fallback,
    ...(hint ? { hint: true, aside: hint } : {}),
    ...(choices ? { options: () => [...choices] } : {}),
    ...(type === 'number' ? { bounds: () => [min, max] as const } : {}),
  }
}
