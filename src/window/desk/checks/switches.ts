import { isChapter } from '../../../common/tree'
import { checkNow, langsOf, type Language } from '../../../common/volume'
import { api, run } from '../../page'
import { settings, state } from '../../working'
import { treeNode } from '../order'
import { desk } from '../state'

// What the checks of this window go by. Switches and languages can change at any moment and in any window, so they are asked
// anew each time.

/** Whether a check is on for the chapter in force. */
export function checkOn(key: string): boolean {
  const chapter = treeNode(desk.view.shownId)
  return checkNow(key, isChapter(chapter) ? chapter : null, state.book, settings)
}

export const langsNow = (): Language[] => langsOf(state.book)
/** The open project's folder. */
export const projectNow = (): string => state.project?.dir ?? ''
/** Whether a chapter stands on the paper and is in view. */
export const isShown = (): boolean => state.view === 'manuscript' && desk.view.openDoc !== null

/** Whether a language package to check the grammar with lies on this machine. */
let here = true
export const grammarHere = (): boolean => here

/** Whether the grammar looks at the chapter in force. The program's own switch is the one that has it running at all. */
export const grammarOn = (): boolean => checkOn('grammar') && settings.grammar !== false && here

/** Asks after the language packages, now and whenever they change; `came` hears that there are some at last. */
export function watchPackages(came: () => void): void {
  const ask = () => run('Asking after the grammar', api.grammar.state().then(({ has }) => {
    const were = here
    here = has
    if (has && !were) came()
  }))
  void ask()
  api.grammar.onLoaded(() => void ask())
}
