import { test } from 'node:test'
import { openDesk } from './page'
const C = '\x1f', S = '\u2028'
test('look', async () => {
  const desk = await openDesk()
  const say = async (what: string) => console.log(what, JSON.stringify(await desk.run(() => { const s = getSelection()!; const n = s.focusNode!; const o = s.focusOffset; return [n.nodeValue?.slice(Math.max(0, o - 8), o) + '|' + n.nodeValue?.slice(o, o + 8), (window as any).bar()] })))
  try {
    await desk.show('It snowed. '.repeat(60), 'Donaudampfschifffahrtsgesellschaftskapitän '.repeat(20), 'Nord-Süd-Gefälle-Untersuchungs-Kommission-'.repeat(20), 'The old man walked slowly over the bridge and looked for long into the dark water. '.repeat(8))
    for (const p of [0, 1, 2, 3]) for (const at of [0, 100, 180, 260]) {
      await desk.at(p, at); await say(`at ${p} ${at}`)
      await desk.keys('End'); await say('End')
      await desk.keys('Home'); await say('Home')
    }
    console.log('--- clicks right of the lines')
    for (let y = 380; y < 760; y += 22) { await desk.click(1150, y); await say(`click ${y}`) }
    await desk.picture('/tmp/w3.png')
  } finally { await desk.close() }
})
