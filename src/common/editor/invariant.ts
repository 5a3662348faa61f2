// Holds every run and every paragraph in one shape, whatever road a change took.
import { cellAligns, colWidths } from './tables'
import { ANCHOR, COLOUR, COLOURS, COLS_BASE, FLAGS, LISTS, RULE_MARKS, TAG, elementKeyOf, sameMarks, type Block, type Run } from './doc'

const LISTED: ReadonlySet<unknown> = new Set(LISTS)

/**
 * The run a value describes: its text and those of its marks that have a valid form, in the order of the file.
 * Null where it is no run at all. Everything that enters the document from outside comes through here.
 */
export function cleanRun(value: unknown): Run | null {
  if (typeof value !== 'object' || value === null) return null
  const raw = value as Record<string, unknown>
  if (typeof raw.t !== 'string') return null
  const run: Run = { t: raw.t }
  for (const flag of FLAGS) if (raw[flag] === true) run[flag] = true
  if (isName(raw.f)) run.f = raw.f
  if (typeof raw.s === 'number' && Number.isFinite(raw.s) && raw.s > 0) run.s = raw.s
  for (const ink of COLOURS) {
    const colour = raw[ink]
    if (typeof colour === 'string' && COLOUR.test(colour)) run[ink] = colour.toUpperCase()
  }
  if (isName(raw.n)) run.n = raw.n
  if (typeof raw.l === 'string' && TAG.test(raw.l)) run.l = raw.l
  if (isName(raw.j)) run.j = raw.j
  if (isName(raw.o)) run.o = raw.o
  if (raw.x === true) run.x = true
  // The character tells an element's anchor from a stray field.
  const kind = run.t === ANCHOR ? elementKeyOf(raw) : null
  return kind ? { ...run, [kind]: raw[kind] } : run
}

const isName = (value: unknown): value is string => typeof value === 'string' && value !== ''

/**
 * Restores a paragraph, in place, after its runs or its sort changed: a boundary between runs only where marks
 * change, no field beside one it contradicts, none left of one that is gone, none that states its default.
 * Text wins over a rule and a picture, a picture (it names a file) over a rule and a sort, a rule over a sort.
 */
export function normalise(block: Block): Block {
  block.runs = joined(block.runs)
  if (block.runs[0].t) drop(block, 'rule', 'image')
  if (block.rule) drop(block, 'form')
  if (block.image) drop(block, 'form', 'rule')
  else drop(block, 'ratio', 'width')
  if (!block.image && block.form !== 'table') drop(block, 'source')
  if (!block.rule) drop(block, ...RULE_MARKS)
  if (block.width === 100) drop(block, 'width')
  if (!LISTED.has(block.form) || !block.depth) drop(block, 'depth')
  if (block.form !== 'todo') drop(block, 'done')
  if (block.form === 'table') settleTable(block)
  else drop(block, 'cols', 'widths', 'aligns')
  return block
}

function joined(runs: readonly Run[]): Run[] {
  const kept: Run[] = []
  for (const run of runs) {
    if (!run.t) continue
    const last = kept.at(-1)
    if (last && sameMarks(last, run) && !isAnchor(run)) last.t += run.t
    else kept.push(run)
  }
  return kept.length ? kept : [{ t: '' }]
}

/** An anchor is a run of its one character: joined with a twin beside it, it would anchor nothing any more. */
const isAnchor = (run: Run) => run.t === ANCHOR && (run.o !== undefined || elementKeyOf(run) !== null)

function settleTable(block: Block) {
  if (block.cols === COLS_BASE) drop(block, 'cols')
  const shares = colWidths(block)
  if (!shares || shares.every(share => Math.abs(share - 1 / shares.length) < 0.001)) drop(block, 'widths')
  else block.widths = shares.map(share => Math.round(share * 10000) / 10000)
  const aligns = cellAligns(block)
  if (aligns) block.aligns = aligns
  else drop(block, 'aligns')
}

function drop(block: Block, ...names: (keyof Omit<Block, 'runs'>)[]) {
  for (const name of names) if (name in block) delete block[name]
}
