import assert from 'node:assert/strict'
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { BUILD } from '../../src/main/place'
import { until } from '../kit/hands'
import { openDesk } from '../main/addons/host/add'

// What add-ons are given must serve somebody. The three add-ons beside this file use all of it, and a member that is new or
// has another name is missed here.

/** Writes the members of an object into the add-on's log, groups by their paths. */
const SAY = `(what, object, write) => {
  const walk = (at, path) => Object.entries(at).flatMap(([name, one]) =>
    one && typeof one === 'object' && Object.values(one).some(part => /function|object/.test(typeof part)) ? walk(one, [...path, name]) : [...path, name].join('.'))
  write(what + ' has ' + walk(object, []).join(' ') + '.')
}`
const say = (what: string) => `(${SAY})('${what}', addon, addon.log.warn)\n`
const PROBE = {
  'addon.json': { needs: ['workspace', 'writing:read'], panel: { icon: 'map', label: 'Probe', about: 'Says what it sees.' }, worker: true },
  'addon.js': say('workspace'), 'panel.js': say('panel'), 'dialog.js': say('dialog'), 'overlay.js': say('overlay'),
  'worker.js': say('worker') + "addon.serve('ready', () => true)",
  'editor.js': `(${SAY})('editor', host, text => host.log('warn', text))`,
}

const HOME = join(BUILD.root, 'test/addons')
const THREE = readdirSync(HOME, { withFileTypes: true }).filter(entry => entry.isDirectory()).map(({ name }) => name)
const codeOf = (...files: string[]) => THREE.flatMap(id => files.filter(file => readdirSync(join(HOME, id)).includes(file)).map(file => readFileSync(join(HOME, id, file), 'utf8'))).join('\n')

/** Whether code names a member: in its group, on the object itself, or taken out of it in the head of a file. */
function uses(code: string, object: string, member: string): boolean {
  const [group, name] = [object, ...member.split('.')].slice(-2)
  return new RegExp(`\\b${group}\\.${name}\\b`).test(code) || new RegExp(`const \\{[^}]*\\b${name}\\b[^}]*\\} = ${group}\\b`).test(code)
}

test('all that an add-on can reach is used by one of three small ones', async t => {
  const { program, call } = await openDesk(t, { 'my.probe': PROBE })
  await call('addon', 'show', 'my.probe', { x: 80, y: 60, width: 300, height: 300 })
  await call('addon', 'panel', 'my.probe', { x: 500, y: 60, width: 240, height: 300 })
  const page = program.page('my.probe')
  await page.run(() => {
    const { addon } = globalThis as any
    void addon.dialog({ title: 'Probe', buttons: [{ id: 'ok', label: 'Good' }], size: { width: 360, height: 240 } })
    return addon.worker.call('ready')
  })
  await program.shown('dialog')
  const said = async (what: string) => {
    const line = await until(what, async () => new RegExp(` ${what} has (.*)\\.$`, 'm').exec(await call('addon', 'protocol', 'my.probe')))
    return line[1].split(' ')
  }
  const pages = codeOf('addon.js', 'panel.js', 'dialog.js', 'overlay.js')
  const missed: string[] = []
  for (const [what, code, object] of [
    ['workspace', pages, 'addon'], ['panel', pages, 'addon'], ['dialog', pages, 'addon'], ['overlay', pages, 'addon'],
    ['worker', codeOf('worker.js'), 'addon'], ['editor', codeOf('editor.js'), 'host'],
  ] as const) {
    if (what === 'overlay') {
      await program.page('dialog').press('Escape')
      await program.gone('dialog')
      await page.run(() => (globalThis as any).addon.overlay(null))
    }
    missed.push(...(await said(what)).filter(member => !uses(code, object, member)).map(member => `${what} ${member}`))
  }
  assert.deepEqual(missed, [])
})
