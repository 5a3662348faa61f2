import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { Page } from '../../../src/main/shell/contract'
import { readAhead, servePage } from '../../../src/main/windows/pages'

const serve = (path: string) => servePage({} as Page, path)

test('a page comes with its styles and its short script in it, which its own policy alone lets run', async () => {
  readAhead('chooser')
  const [page, again, long] = await Promise.all(['/chooser.html', '/chooser.html', '/working.html'].map(serve))
  const nonces = [page, again].map(answer => /'nonce-(.+?)'/.exec(answer!.policy!)![1])
  for (const answer of [page, long]) assert.doesNotMatch(String(answer!.body), /<link rel="stylesheet"/)
  assert.equal(String(page!.body).split(`<style nonce="${nonces[0]}">`).length, 3)
  assert.equal(String(page!.body).split(`<script nonce="${nonces[0]}">`).length, 2)
  assert.match(String(long!.body), /<script src="\/working.js">/)
  assert.match(String((await serve('/fonts/faces.css'))!.body), /font-face/)
  assert.equal(await serve('/../build.json'), null)
})

test('no page is handed out a second time under the same nonce', async () => {
  const nonceOf = async () => /'nonce-(.+?)'/.exec((await serve('/settings.html'))!.policy!)![1]
  assert.notEqual(await nonceOf(), await nonceOf())
})
