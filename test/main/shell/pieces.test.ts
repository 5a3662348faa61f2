/*
 * Checks that messages cut into pieces come out equal and in order once joined. A value is packed
 * into text and byte arrays, inPieces hands them to a sender bit by bit, joining gives back a
 * message when it is complete, and unpack restores the value.
 */
import { deepEqual, equal } from 'node:assert/strict'
import { test } from 'node:test'
import { setImmediate as turn } from 'node:timers/promises'
import { inPieces, joining, type Message } from '../../../src/main/shell/pieces'
import { pack, unpack } from '../../../src/main/shell/plain'

const message = (value: unknown): Message => {
  const apart: Uint8Array[] = []
  return { text: pack(value, apart), apart }
}

test('long and short messages arrive whole and in their order, one piece after the other', async () => {
  // The emoji takes two UTF-16 units, so each repeat is 65,535 long and the pairs start at 65,533,
  // 131,068 and 196,603. A cut through a pair must not spoil it.
  const values = ['a', { text: `${'x'.repeat(65_533)}👩`.repeat(3), bytes: new Uint8Array(150_001).fill(7) }, 'b', 'y'.repeat(70_000), 'c']
  const join = joining()
  const heard: unknown[] = []
  const answers: (() => void)[] = []
  let pieces = 0
  const send = inPieces(piece => {
    const whole = join(piece)
    if (whole) heard.push(unpack(whole.text, whole.apart))
    // What is no piece is never answered.
    if (!'+=~!'.includes(piece[0]!)) return
    pieces++
    return new Promise<void>(done => { answers.push(done) })
  })
  for (const value of values) send(message(value))
  // With no answer yet, sending stops after one piece, and even the short b waits behind it.
  deepEqual([heard, pieces], [['a'], 1])
  while (answers.length) {
    equal(answers.length, 1, 'the next piece waits for the one before it')
    answers.pop()!()
    await turn()
  }
  deepEqual(heard, values)
})

test('long bytes may go by another road, and in pieces where that one is closed', async () => {
  const [long, short] = [new Uint8Array(300_000).fill(1), new Uint8Array(40_000).fill(2)]
  for (const open of [true, false]) {
    const join = joining()
    const heard: unknown[] = []
    const lent: number[] = []
    const send = inPieces(async piece => {
      const whole = join(piece)
      if (whole) heard.push(unpack(whole.text, whole.apart))
    }, async bytes => {
      // Just the 300,000 bytes are offered to this road, once per round; after false the same
      // bytes must arrive in pieces.
      lent.push(bytes.length)
      if (open) join(bytes)
      return open
    })
    for (const value of [[short, long, 'a'], 'b']) send(message(value))
    while (heard.length < 2) await turn()
    deepEqual([heard, lent], [[[short, long, 'a'], 'b'], [300_000]])
  }
})
