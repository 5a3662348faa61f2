import type { Plain } from '../../../common/port'
import type { AddedTool, ToolTable } from '../../../common/toolbar'
import { api, run } from '../../page'
import { desk } from '../state'
import { toolRange } from './range'

// The tools that add-ons lay beside the program's own. They stand in the author's rows like any other for as long as their add-on
// is here.

/** Every tool there is now; null until the first list has come. */
export let toolTable: ToolTable = null

/** Reads the list again; a failure leaves the one that was there. */
export async function readTable(): Promise<void> {
  try {
    const tools = await api.tools.entries() as unknown as ToolTable
    toolTable = Array.isArray(tools) ? tools : null
  } catch (fault) {
    console.error('the tools did not come:', fault)
  }
}

/** Where a tool acts: places in the chapter and never its text. */
function contextOf(): Plain {
  const range = toolRange()
  return { chapter: desk.view.shownDocId, ...range && { from: range[0], to: range[1] } }
}

/** Whether an add-on's tool stands pressed. One that is asked answers at once or counts as not pressed. */
export function isPressed({ owner, name, active }: AddedTool): boolean {
  if (active !== 'ask') return active === true
  if (!toolRange()) return false
  const answer = api.editor.ask(owner, `tool:${name}:active`, contextOf())
  return answer.ok && answer.value === true
}

/** Runs an add-on's tool for a press by the author's hand; one that a script raised is none. */
export function runAdded({ id, owner, name, editor }: AddedTool, press: Event): void {
  if (!press.isTrusted) return
  const context = contextOf()
  if (editor) api.editor.call(owner, `tool:${name}:run`, context)
  else void run('The tool', api.tools.run(id, context))
}
