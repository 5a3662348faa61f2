/*
 * Holds firstLook to the settings module: for a record written through settings.set it must give
 * the same ground and window size as the loaded settings, and for a damaged or unsuitable file it
 * must give null.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import * as settings from '../../../src/main/settings'
import { firstBackdrop } from '../../../src/main/windows/backdrop'
import { firstLook } from '../../../src/main/windows/firstlook'
import { newFolder } from '../../kit/folders'

test('the first window looks as the whole record has it, or is left to who reads that', () => {
  // The empty record sets nothing, so the defaults have to agree as well.
  for (const stored of [{}, { mode: 'dark' }, { theme: 'papier', mode: 'light', windowSize: { width: 900, height: 700, maximized: false } }]) {
    const data = newFolder('look')
    settings.load(data)
    for (const [key, value] of Object.entries(stored)) assert.ok(settings.set(key, value))
    assert.deepEqual(firstLook(data), { ground: firstBackdrop(), windowSize: settings.all().windowSize })
  }
  for (const [file, text] of [
    ['settings.json', '{ "theme": "pap'], ['settings.json', '[]'], ['settings.json', '{ "theme": "maps.atlas/night" }'],
    ['settings.json', '{ "windowSize": { "width": "wide" } }'], ['library.json', '{}'],
  ] as const) {
    // Written straight to disk, since these texts are to reach firstLook without passing through
    // settings.set.
    const data = newFolder('look')
    writeFileSync(join(data, file), text)
    assert.equal(firstLook(data), null, text)
  }
})
