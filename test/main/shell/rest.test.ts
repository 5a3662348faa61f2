import assert from 'node:assert/strict'
import { test } from 'node:test'
import { watchRest, type Watch } from '../../../src/main/shell/rest'

/** A page by what runs in it at a time in ms: a world's name, '' for the program, null while a stop gets lost. It rests from `rests` on. */
const CASES: [what: string, runs: (at: number) => string | null, rests: number, ended: string[]][] = [
  ['a script that never rests', () => 'a.loop', Infinity, ['a.loop']],
  ['one that begins behind long work of the program', at => at < 6000 ? '' : 'a.loop', Infinity, ['a.loop']],
  ['one whose stop gets lost on a busy machine', at => at > 5300 && at < 5500 ? null : 'a.loop', Infinity, ['a.loop']],
  ['one that was only slow, and is at work again as the page has answered', () => 'a.slow', 5500, []],
  ['long work of the program that calls several', at => `a.part${Math.floor(at / 100) % 2}`, Infinity, []],
  ['long work of the program', () => '', Infinity, []],
]

for (const [what, runs, until, ended] of CASES) {
  test(`a page that does not answer: ${what}`, async t => {
    t.mock.timers.enable({ apis: ['setTimeout'] })
    let at = 0
    let rests = until
    let questions: (() => void)[] = []
    const answer = (those = questions) => { for (const done of those) done() }
    let stuck = 0
    const told: string[] = []
    const ends: string[] = []
    const watch: Watch = watchRest({
      answer: () => new Promise<void>(done => { questions.push(done) }),
      stuck: () => { stuck++ },
      stop() {
        const world = runs(at)
        if (world === null) return
        // While it stands still it answers what it was asked before.
        const before = questions
        questions = []
        watch.stopped(world || undefined)
        answer(before)
      },
      go(end) {
        if (!end) return
        ends.push(runs(at)!)
        rests = at
      },
      looping: world => { told.push(world) },
    })
    watch.ping()
    for (; at < 30_000; at += 50) {
      if (at >= rests) answer()
      await new Promise(setImmediate)
      t.mock.timers.tick(50)
    }
    assert.deepEqual([stuck, told, ends], [1, ended, ended])
  })
}
