/*
 * Opens a paper window that stays hidden, checks that its script, zoom and frames work all the
 * same, and prints it. The PDF's pieces are joined and read as Latin-1, one character per byte, so
 * that patterns can count pages, measure the sheet and find the outline and structure tree. Once
 * ended, the window must refuse to print.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { until } from '../../kit/hands'
import { openBench, PAGE } from '../../kit/shell'
import { within } from '../../kit/within'

test('a window that is never shown pours at full speed and prints to a PDF', async t => {
  const { shell, hands } = await openBench(t, {
    '/': PAGE('<style>@page { margin: 0 } body { margin: 0 } section { overflow: hidden; height: 210mm; width: 148mm; break-after: page; background: #eeddcc }</style><section><h1>One</h1></section><section><h1>Two</h1></section>'),
  })
  shell.answer('greet', () => 'hello')
  const seen: string[] = []
  shell.onFrame(frame => { seen.push(frame.visible() ? 'shown' : 'hidden') })
  const paper = shell.window({ name: 'export', paper: true, script: 'port.offer("greet", () => port.ask("greet"))', size: { width: 900, height: 700 } })
  assert.deepEqual([seen, shell.windows().includes(paper)], [['hidden'], true])
  paper.page.setZoom(1.5)
  await paper.page.load('/')
  const there = hands(paper.page)
  // 900 pixels at a zoom of 1.5 leave the page 600.
  assert.deepEqual(await there.run(async () => [await (globalThis as any).greet(), innerWidth, devicePixelRatio]), ['hello', 600, 1.5])
  // Browsers commonly hold back the frames of hidden pages; ten within 1.5 seconds show that this
  // one still draws.
  await within(1500, () => there.run(async () => { for (let frame = 0; frame < 10; frame++) await new Promise(requestAnimationFrame) }))
  await there.run(() => { location.href = 'data:text/html,x' })
  // Both sections are still there, so the jump to the data address came to nothing.
  assert.equal(await there.run(() => document.querySelectorAll('section').length), 2)

  const pieces: Uint8Array[] = []
  for await (const piece of await paper.page.print({ width: 148 / 25.4, height: 210 / 25.4 })) pieces.push(piece)
  const pdf = Buffer.concat(pieces).toString('latin1')
  assert.match(pdf, /^%PDF-/)
  assert.equal(pdf.match(/\/Type \/Page\b(?!s)/g)?.length, 2)
  const [, right, top] = /\/MediaBox \[0 0 ([\d.]+) ([\d.]+)\]/.exec(pdf)!.map(Number)
  // PDF measures in points, 72 to the inch: 148 mm is about 419.5 and 210 mm about 595.3, and each
  // may be off by less than 1.
  assert.ok(Math.abs(right! - 148 / 25.4 * 72) < 1 && Math.abs(top! - 210 / 25.4 * 72) < 1, `${right} × ${top}`)
  assert.match(pdf, /\/Outlines/)
  assert.match(pdf, /\/StructTreeRoot/)

  await paper.page.load('/')
  paper.end()
  await until('the end', () => !paper.page.live)
  await assert.rejects(paper.page.print({ width: 1, height: 1 }), /gone/)
  assert.equal(shell.windows().length, 0)
})
