import assert from 'node:assert/strict'
import { test } from 'node:test'
import { BRIDGE } from '../../../src/common/bridge'
import { startProgram } from '../../kit/program'

/** What waits for the author, or changes which window stands. */
const WAITS = /^(pick.*|dialog\.open|settings\.open|library\.switch|paste)$/

/** What a door says to a call that only a fault of the program's own can make. */
const REFUSED = /: (there is no such add-on|\S+ (wants|did not come from) .*|the surface was given (no|a) rectangle.*)$/

test('no door stumbles over what a page may hand it', async t => {
  const program = await startProgram(t)
  await program.shown('chooser')
  const members = Object.entries(BRIDGE).flatMap(([family, rows]) => 'shape' in rows ? [[family, rows]] : Object.entries(rows).map(([member, row]) => [`${family}.${member}`, row]))
    .filter(([name, row]) => ['ask', 'tell'].includes((row as { shape: string }).shape) && !WAITS.test(name as string)).map(([name]) => name as string)
    // What takes the volume away comes last.
    .sort((one, other) => Number(/trash|remove/.test(one)) - Number(/trash|remove/.test(other)))
  assert.ok(members.length > 100)
  const failed = await program.page('chooser').run(async (members, parent) => {
    const { api } = window as any
    const project = (await api.library.create({ name: 'Winter', author: '', parent })).dir
    const book = (await api.books.create(project, 'Snow', 'book')).dir
    const { id } = await api.manuscript.create(book)
    if (!id) throw new Error('no chapter to try with')
    const junk = [[], [null, null, null, null], [7, 7, 7, 7], ['__proto__', 'constructor', '../..', ''], [{}, {}, {}, {}], [[null], [{}], [[]], [7]]]
    const given = [...junk, ...junk.flatMap(args => [[project, ...args], [book, ...args], [book, id, ...args]])]
    const failed: string[] = []
    for (const name of members) {
      const [family, member] = name.split('.')
      const call = member ? api[family][member] : api[family]
      await Promise.all(given.map(async args => {
        // Among a hundred others on a busy machine an answer takes its time.
        try { await Promise.race([call(...args), new Promise((_, late) => setTimeout(late, 60_000, new Error('no answer')))]) }
        catch (fault) { failed.push(`${name}(${JSON.stringify(args)}): ${(fault as Error)?.message ?? fault}`) }
      }))
    }
    return failed
  }, members, program.data)
  assert.deepEqual(failed.filter(line => !REFUSED.test(line)), [])
  assert.doesNotMatch(program.log(), /Error|failed/)
})
