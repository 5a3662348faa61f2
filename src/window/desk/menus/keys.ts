import { hotkey, onKey, run } from '../../page'
import { state } from '../../working'
import { askTongue, foldToolbar } from '../tools'
import { splitHere } from '../tree'
import { MENU_ACTIONS } from './acts'

// The keys of the manuscript that an author may lay elsewhere. What has a row in a menu does what the row does.

const { tree, annex, focus, half, closeHalf, swapHalves, newChapter, newSection, import: bringIn } = MENU_ACTIONS
const KEY_ACTIONS: Readonly<Record<string, () => unknown>> = {
  tree, annex, focus, half, closeHalf, swapHalves, newChapter, newSection,
  import: bringIn,
  toolbar: foldToolbar,
  splitChapter: () => splitHere(),
  tongue: askTongue,
}

onKey(event => {
  const act = state.view === 'manuscript' && !event.defaultPrevented && KEY_ACTIONS[hotkey(event) ?? '']
  if (!act) return
  event.preventDefault()
  void run('Shortcut', act())
})
