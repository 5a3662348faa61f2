/*
 * Starts the program for a test with add-ons already lying in its data folder. openDesk() makes
 * that folder, lets layAddon() fill it and only then opens the program on it, with one chapter in
 * the tree. What it hands back drives the running window.
 */
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { TestContext } from 'node:test'
import { newFolder } from '../../../kit/folders'
import { openTree } from '../../../window/desk/tree/volume'

const PICTURES = process.env.CALVENOR_PICTURES

/** The program with these add-ons switched on and an author at a chapter. */
export async function openDesk(t: TestContext | null, addons: Record<string, Record<string, string | object>>, env: Record<string, string> = {}) {
  const data = newFolder('host')
  for (const [id, files] of Object.entries(addons)) layAddon(data, id, files)
  const { program, page, dir } = await openTree(t, [['One', 'It snowed.']], { data, env })
  // The function runs inside the page and sees no variables from here, so the names travel as
  // arguments.
  const call = (family: string, member: string, ...args: unknown[]) =>
    page.run((family, member, args) => (window as any).api[family][member](...args), family, member, args) as Promise<any>
  const picture = async (name: string) => { if (PICTURES) await program.picture(join(PICTURES, `${name}.png`)) }
  return { program, working: page, dir, call, picture }
}

/** Lays an add-on into a user-data folder by hand and switches it on. `needs` in its manifest are bare names. */
export function layAddon(data: string, id: string, files: Record<string, string | object>): void {
  const folder = join(data, 'addons', id)
  mkdirSync(folder, { recursive: true })
  // A bare `net` becomes an entry with a reason. The other fields are spread last and so win over
  // the defaults below.
  const { needs = [], ...fields } = files['addon.json'] as { needs?: string[] }
  const manifest = {
    id, title: 'Atlas', description: 'Maps for your world.', version: '1.0.0', author: 'A. Thor', engines: { writing: '>=0.1.0' }, icon: 'map',
    needs: needs.map(need => ({ need, why: 'It needs that.' })), ...fields,
  }
  // The later key wins, so the completed manifest is written in place of the one passed in.
  for (const [name, text] of Object.entries({ ...files, 'addon.json': JSON.stringify(manifest) })) writeFileSync(join(folder, name), text as string)
  const switches = join(data, 'addons.json')
  // Switches already there are carried over, so laying a second add-on leaves the first one on.
  const { addons } = existsSync(switches) ? JSON.parse(readFileSync(switches, 'utf8')) : { addons: {} }
  writeFileSync(switches, JSON.stringify({ format: 1, addons: { ...addons, [id]: { ...addons[id], on: true } } }))
}
