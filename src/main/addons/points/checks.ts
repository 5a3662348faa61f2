import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { isItemName, type Need } from '../../../common/addons'
import { ANCHOR } from '../../../common/editor'
import { messageOf, type Contribution } from '../../../common/records'
import { isRow } from '../../../common/row'
import { CHECK_KEYS } from '../../../common/volume'
import * as settings from '../../settings'
import { broadcast } from '../../windows/desktop'
import { allows, follow, isLabel, mustHave, note, sources, Unreached, workerActs, workerCall, workerReady } from '../host'
import { isLine } from '../host/described'
import { folderOf, harmless, manifestOf, pick, switchOrder } from '../packages'
import { point, PROGRAM } from '../services/register'

// The checks of add-ons look at a paragraph beside the program's own. Each is a function in its add-on's worker process and
// is asked there, one paragraph at a time; a window only reads which checks there are and what they found.

type Words = string | Record<string, string>
/** `laid` says after how many changes of add-on code a check was laid: what an earlier one found counts no more. */
type Check = { label: Words; laid: number }

const checks = point<Check | null>('check')
for (const id of CHECK_KEYS) checks.add(PROGRAM, id, null)

const MOST_CHECKS = 20
const MOST_FINDINGS = 100
const MOST_MESSAGE = 200
const MOST_TAKE = 2000
/** How long a check may take over one paragraph, in ms: one may have to load a model first. */
const PATIENCE = 30_000

let loaded = 0

/** Windows ask for the table again. An add-on lays its checks one after the other, and they are told of once. */
let telling: NodeJS.Timeout | undefined
function rechecks(): void {
  telling ??= setTimeout(() => {
    telling = undefined
    broadcast('checks.onChanged')
  }, 20).unref()
}

/** Whether an add-on's worker may be asked for something that needs this permission. */
export const canAsk = (id: string, need: Need = 'writing:read'): boolean =>
  allows(id, need) && sources.hasWorker(id) && existsSync(join(folderOf(id), 'worker.js'))

/** Has the workers of these add-ons lay what they lay while they load. */
export const learn = async (ids: readonly string[], need?: Need): Promise<void> =>
  void await Promise.all(ids.filter(id => canAsk(id, need)).map(workerReady))

workerActs('checksAdd', (owner, spec: unknown) => {
  mustHave(owner, 'writing:read')
  if (!isRow(spec)) throw new TypeError('checks.add() wants a check: { id, label, check }')
  const { id, label, check, ...more } = spec
  const [stray] = Object.keys(more)
  if (stray !== undefined) throw new TypeError(`checks.add(): a field "${stray}" that is not id, label or check`)
  if (typeof id !== 'string' || !isItemName(id)) throw new TypeError('checks.add(): the check has no id — a-z, 0-9 and "-", 2 to 64 characters')
  if (!isLabel(label)) throw new TypeError('checks.add(): the check has no label of 1 to 40 harmless characters, in one language or as { de: …, en: … }')
  if (check !== true) throw new TypeError('checks.add() wants check, the function that finds what to mark in a paragraph')
  const own = checks.list().filter(entry => entry.owner === owner)
  const before = own.find(({ name }) => name === id)
  if (!before && own.length >= MOST_CHECKS) throw new RangeError(`checks.add(): an add-on has at most ${MOST_CHECKS} checks`)
  const value = { label: label as Words, laid: loaded }
  checks.add(owner, id, value)
  // A worker that ends as it loads and is started by every look at the table would otherwise never come to rest.
  if (JSON.stringify(before?.value) !== JSON.stringify(value)) rechecks()
})

/** No process of an add-on starts while the program itself does. */
const started = new Promise<void>(done => setTimeout(done, 3000).unref())

/**
 * The checks there are, the program's first. The workers that may lay more are started, but nobody waits for a stranger's
 * code: what they lay is told.
 */
export function checkEntries(): Contribution[] {
  void started.then(() => learn(switchOrder()))
  const { lang } = settings.all()
  return checks.list().map(({ id, owner, value }) =>
    value ? { id, owner, label: pick(value.label, lang), lang, laid: value.laid, title: manifestOf(owner)?.title ?? owner } : { id })
}

export interface Finding { from: number; to: number; message: string; take?: string }

const isMessage = isLine(MOST_MESSAGE)
const isTake = (take: unknown): take is string => take === '' || (harmless(take, MOST_TAKE) && !take.includes(ANCHOR))

/** What a check answered about a text, held to its form. One fault refuses the whole. */
export function findingsOf(text: string, answer: unknown): Finding[] {
  if (!Array.isArray(answer)) throw new TypeError('check() answered no list of findings')
  if (answer.length > MOST_FINDINGS) throw new RangeError(`check() answered more than ${MOST_FINDINGS} findings for one paragraph`)
  const { lang } = settings.all()
  return answer.map((finding: unknown, at) => {
    const here = `check(): finding ${at + 1}`
    if (!isRow(finding)) throw new TypeError(`${here} is no { from, to, message, take? }`)
    const { from, to, message, take, ...more } = finding
    const [stray] = Object.keys(more)
    if (stray !== undefined) throw new TypeError(`${here} has a field "${stray}" that is not from, to, message or take`)
    if (!Number.isInteger(from) || !Number.isInteger(to) || from as number < 0 || to as number <= (from as number) || to as number > text.length) {
      throw new RangeError(`${here}: from and to are whole places in the paragraph's text, from before to`)
    }
    if (!isMessage(message)) throw new TypeError(`${here}: message is 1 to ${MOST_MESSAGE} harmless characters, in one language or as { de: …, en: … }`)
    const held = { from: from as number, to: to as number, message: pick(message, lang) }
    if (take === undefined) return held
    if (!isTake(take)) throw new TypeError(`${here}: take is the text a click puts there, at most ${MOST_TAKE} harmless characters on one line and no U+FFFC, or ''`)
    return { ...held, take }
  })
}

/**
 * What the named checks find in a paragraph, all asked at once. One that found nothing or failed answers an empty list; one
 * that never came to look is missing, and can be asked again.
 */
export async function runChecks(ids: unknown, paragraph: unknown, patience = PATIENCE): Promise<Record<string, Finding[]>> {
  if (!Array.isArray(ids) || !isRow(paragraph) || typeof paragraph.text !== 'string' || typeof paragraph.lang !== 'string') {
    throw new TypeError('checks:run wants the ids of checks and a paragraph { text, lang }')
  }
  const question = { text: paragraph.text, lang: paragraph.lang }
  const answers = await Promise.all([...new Set(ids)].map(async id => [id, await runOne(id, question, patience)] as const))
  return Object.fromEntries(answers.filter((answer): answer is [string, Finding[]] => answer[1] !== null))
}

async function runOne(id: unknown, question: { text: string; lang: string }, patience: number): Promise<Finding[] | null> {
  const standing = () => checks.list().find(entry => entry.id === id && entry.owner !== PROGRAM && canAsk(entry.owner))
  const entry = standing()
  if (!entry) return null
  const { owner, name } = entry
  await workerReady(owner)
  // A call now would start a process for code that the author has taken away meanwhile.
  if (!standing()) return null
  try {
    return findingsOf(question.text, await workerCall(owner, name, [question], patience, 'check'))
  } catch (fault) {
    const unasked = fault instanceof Unreached
    note(owner, 'warn', 'worker', `check "${name}" ${unasked ? 'was not asked about' : 'found nothing in'} a paragraph: ${messageOf(fault)}`)
    return unasked ? null : []
  }
}

/** Other code may answer from now on. */
function unchecks(): void {
  loaded++
  rechecks()
}

follow({ dropped: unchecks, begun: unchecks, woken: rechecks, forgotten: rechecks, spoken: rechecks })
