/*
 * Fills the desk with 1250 long paragraphs and prints how many milliseconds pass until they are
 * shown and until the sheets have settled; it asserts nothing about either.
 */
import { test } from 'node:test'
import { openDesk } from './page'
test('look', async () => {
  const desk = await openDesk()
  const t0 = Date.now()
  try {
    const sentence = 'The old man walked slowly over the bridge and looked for long into the dark water. '
    await desk.show(...Array.from({ length: 1250 }, (_, at) => `${at} ${sentence.repeat(5)}`))
    console.log('shown', Date.now() - t0)
    await desk.run(async () => { const page = window as any; while (!page.sheets.settled()) await new Promise(d => setTimeout(d, 20)) })
    console.log('settled', Date.now() - t0)
  } finally { await desk.close() }
})
