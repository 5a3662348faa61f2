/*
 * Starts the whole program, waits for its chooser, then saves a picture and prints the time taken,
 * the pages and the log for a person to read.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { startProgram } from '../../kit/program'

test('the real program starts on an empty folder and shows its chooser', async t => {
  const at = Date.now()
  const program = await startProgram(t)
  await program.shown('chooser')
  console.log('shown', Date.now() - at)
  await program.picture('/tmp/program.png')
  console.log(await program.pages())
  console.log(program.log())
})
