import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openBench, PAGE } from '../../kit/shell'

test('a main window shows its page and talks with the main process', async t => {
  const { shell, hands } = await openBench(t, { '/page.html': PAGE('<p id="p">Guten Tag</p><script src="/page.js"></script>'), '/page.js': 'window.seen = api.given; api.greet("Ada").then(text => { document.title = text })' })
  shell.answer('greet', (_from, name) => `Hello ${name}`)
  const window = shell.window({ name: 'working', script: 'port.offer("api", { given: port.given, greet: name => port.ask("greet", name) })', given: { a: 1 }, size: { width: 900, height: 600 } })
  await window.page.load('/page.html')
  const page = hands(window.page)
  assert.equal(await page.run(() => document.title), 'Hello Ada')
  assert.deepEqual(await page.run(() => (window as any).seen), { a: 1 })
  window.show()
  assert.equal(await page.read('#p'), 'Guten Tag')
})
