// The program as an author has it open all evening: a chapter of 100,000 words on the desk, spelling and grammar on, and ten add-ons.
import { readFileSync, readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { newFolder } from '../../../test/kit/folders'
import { layAddon } from '../../../test/main/addons/host/add'
import { chapter, openBook } from '../../../test/window/desk/volume'

// In German, the language of a new volume: it has the largest package.
const SENTENCE = 'Der alte Mann ging langsam über die Brücke und sah lange in das dunkle Wasser hinab. '

/** A user-data folder with ten add-ons switched on, each with a script of its own. */
export function withAddons(count = 10): string {
  const data = newFolder('bench')
  for (let at = 0; at < count; at++) layAddon(data, `bench.addon${at}`, { 'addon.json': { title: `Addon ${at}`, needs: ['workspace', 'writing:read'] }, 'addon.js': '' })
  return data
}

/** `flags` are Node's own, as those of a program that no test looks at. */
export async function openLong({ flags = [] }: { flags?: string[] } = {}) {
  const data = withAddons()
  writeFileSync(join(data, 'settings.json'), JSON.stringify({ setupDone: true, spelling: true, grammar: true }))
  return openBook(null, [chapter(...Array.from({ length: 1250 }, (_, at) => `${at} ${SENTENCE.repeat(5)}`))], { data, env: { CALVENOR_GRAMMAR: 'on' }, flags })
}

/** A process and all that it has started, as long as they run. */
export function family(pid: number): number[] {
  const parents = readdirSync('/proc').filter(name => /^\d/.test(name)).flatMap(name => {
    const fields = fieldsOf(Number(name))
    return fields ? [[Number(name), Number(fields[1])] as const] : []
  })
  const found = [pid]
  for (const one of found) found.push(...parents.flatMap(([child, parent]) => parent === one ? child : []))
  return found
}

/** What the system says of a process, from its state on; the name before that may hold anything. */
function fieldsOf(pid: number): string[] | null {
  try {
    const stat = readFileSync(`/proc/${pid}/stat`, 'utf8')
    return stat.slice(stat.lastIndexOf(')') + 2).split(' ')
  } catch { return null }
}

/** The processor time that these processes have taken, in ms. */
export const worked = (pids: readonly number[]): number => pids.reduce((sum, pid) => {
  const fields = fieldsOf(pid)
  return fields ? sum + (Number(fields[11]) + Number(fields[12])) * 10 : sum
}, 0)

/** The memory they hold, in MB; what several share is counted once. */
export const held = (pids: readonly number[]): number => pids.reduce((sum, pid) => {
  try { return sum + Number(/^Pss:\s+(\d+)/m.exec(readFileSync(`/proc/${pid}/smaps_rollup`, 'utf8'))![1]) / 1024 } catch { return sum }
}, 0)

/** What a process alone holds, in MB: code that it shares with others of its kind weighs more with each of them that ends. */
export const own = (pid: number): number => Number(/^Anonymous:\s+(\d+)/m.exec(readFileSync(`/proc/${pid}/smaps_rollup`, 'utf8'))![1]) / 1024
