/*
 * Asks servePage directly for pages, fonts and texts, then starts the program to see the policy at
 * work. The first test ties the policy to the served HTML by hashing each inline style anew; the
 * last shows that Chromium applies those styles and refuses added ones.
 */
import assert from 'node:assert/strict'
import { createHash } from 'node:crypto'
import { test } from 'node:test'
import * as settings from '../../../src/main/settings'
import type { Page } from '../../../src/main/shell/contract'
import { readAhead, servePage } from '../../../src/main/windows/pages'
import { newFolder } from '../../kit/folders'
import { startProgram } from '../../kit/program'

const serve = (path: string) => servePage({} as Page, path)

test('a page comes with its styles in it, and its policy names just these texts', async () => {
  // Only the chooser is read ahead, so the loop covers a page prepared in advance and one that is
  // not.
  readAhead('chooser')
  for (const name of ['chooser', 'working']) {
    const answer = await serve(`/${name}.html`)
    const within = [...String(answer!.body).matchAll(/<style>([^]*?)<\/style>/g)]
    const named = [...answer!.policy!.matchAll(/style-src 'self' (.+?);/g)][0]![1]!.split(' ')
    assert.equal(within.length, 2)
    // A policy names an inline style by the base64 SHA-256 of its exact text, so one changed
    // character would block it. Both lists are sorted because their order means nothing.
    assert.deepEqual(named.sort(), within.map(([, text]) => `'sha256-${createHash('sha256').update(text!).digest('base64')}'`).sort())
    assert.match(answer!.policy!, /script-src 'self';/)
    assert.doesNotMatch(String(answer!.body), /<link rel="stylesheet"|<script>/)
  }
  assert.match(String((await serve('/fonts/faces.css'))!.body), /font-face/)
  assert.equal(await serve('/../build.json'), null)
})

test('a page brings the texts of the language that is set, whichever that is', async () => {
  settings.load(newFolder('pages'))
  // What was read ahead is served first.
  await serve('/texts.js')
  for (const lang of ['en', 'de']) {
    settings.set('lang', lang)
    // The served script assigns to texts, so the wrapper declares that variable and hands it back.
    const [code, json] = new Function(`let texts; ${(await serve('/texts.js'))!.body}; return texts`)()
    assert.deepEqual([code, JSON.parse(json)['meta.lang']], [lang, lang])
  }
})

test('no style or script that is written into a page later counts', async t => {
  const program = await startProgram(t)
  await program.shown('chooser')
  const seen = await program.page('chooser').run(() => {
    const own = document.querySelector('style')!
    // Borrows the nonce of the page's own style, so that the additions fail even with it.
    const style = Object.assign(document.createElement('style'), { nonce: own.nonce })
    style.append('body { order: 7 }')
    const script = Object.assign(document.createElement('script'), { nonce: own.nonce })
    script.append('window.forced = true')
    document.head.append(style, script)
    return [own.sheet!.cssRules.length > 0, getComputedStyle(document.body).order, (window as any).forced ?? false]
  })
  // The page's own style has rules, order keeps its initial 0 instead of 7, and the script never
  // ran.
  assert.deepEqual(seen, [true, '0', false])
})
