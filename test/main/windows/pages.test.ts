import assert from 'node:assert/strict'
import { createHash } from 'node:crypto'
import { test } from 'node:test'
import type { Page } from '../../../src/main/shell/contract'
import { readAhead, servePage } from '../../../src/main/windows/pages'
import { startProgram } from '../../kit/program'

const serve = (path: string) => servePage({} as Page, path)

test('a page comes with its styles and its short script in it, and its policy names just these texts', async () => {
  readAhead('chooser')
  const [page, long] = await Promise.all(['/chooser.html', '/working.html'].map(serve))
  for (const answer of [page, long]) {
    const within = [...String(answer!.body).matchAll(/<(style|script)>([^]*?)<\/\1>/g)]
    const named = [...answer!.policy!.matchAll(/script-src 'self' (.+?);/g)][0]![1]!.split(' ')
    assert.deepEqual(named.sort(), within.map(([, , text]) => `'sha256-${createHash('sha256').update(text!).digest('base64')}'`).sort())
    assert.equal(within.length, answer === page ? 3 : 2)
    assert.doesNotMatch(String(answer!.body), /<link rel="stylesheet"/)
  }
  assert.match(String(long!.body), /<script src="\/working.js">/)
  assert.match(String((await serve('/fonts/faces.css'))!.body), /font-face/)
  assert.equal(await serve('/../build.json'), null)
})

test('no style or script that is written into a page later counts', async t => {
  const program = await startProgram(t)
  await program.shown('chooser')
  const seen = await program.page('chooser').run(() => {
    const own = document.querySelector('style')!
    const style = Object.assign(document.createElement('style'), { nonce: own.nonce })
    style.append('body { order: 7 }')
    const script = Object.assign(document.createElement('script'), { nonce: own.nonce })
    script.append('window.forced = true')
    document.head.append(style, script)
    return [own.sheet!.cssRules.length > 0, getComputedStyle(document.body).order, (window as any).forced ?? false]
  })
  assert.deepEqual(seen, [true, '0', false])
})
