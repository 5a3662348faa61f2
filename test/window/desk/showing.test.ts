import { test } from 'node:test'
import { chapter, openBook } from './volume'

test('a volume opens on the desk', async t => {
  const { program, page } = await openBook(t, [chapter('One morning.', 'It snowed. '.repeat(400)), chapter('Two.')])
  console.log(await page.run(() => [document.querySelectorAll('.sheet').length, document.querySelector('.paper')!.getAttribute('style'), document.querySelector('.sheet')!.textContent!.slice(0, 80)]))
  await program.picture('/tmp/desk1.png')
  console.log(program.log())
})
