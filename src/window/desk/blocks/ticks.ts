import { blockLength, setDone, sortDone } from '../../../common/editor'
import { layMarks } from '../../pour'
import { markDirty } from '../chapters'
import { desk } from '../state'
import { onStack } from '../views'
import { cursorPlace, followCaret, holdCaretStill, keepStepPlace, lineOf, oneStep, redraw, setCursor } from '../writing'

// The tick of a task. With it the task goes to its place in the list, behind the open ones.

/** Ticks a task or takes its tick off, as one step. */
export function tickAt(index: number): void {
  const { openDoc: doc, stack } = desk.view
  const task = doc?.blocks[index]
  if (!doc || task?.form !== 'todo') return
  const caret = cursorPlace()
  // Its paragraph may get another number.
  const home = caret && doc.blocks[caret[0]]
  oneStep(() => {
    setDone(doc, index, !task.done)
    const list = sortDone(doc, index)
    if (!list) {
      for (const line of stack.querySelectorAll(`p[data-block="${index}"]`)) line.classList.toggle('done', Boolean(task.done))
      return layMarks(stack, doc, desk.view.drawing)
    }
    const [start, end] = list
    redraw([start, 0], [end, blockLength(doc.blocks[end])], () => [end, blockLength(doc.blocks[end])])
    layMarks(stack, doc, desk.view.drawing)
    if (!caret || !home) return
    const now = [doc.blocks.indexOf(home), caret[1]] as const
    setCursor([...now])
    keepStepPlace([...now])
    followCaret()
  })
  markDirty()
}

const tickOf = ({ target }: Event) => (target as Element).closest<HTMLElement>('.tick')

// The press leaves the caret where it stands.
onStack('mousedown', event => { if (tickOf(event)) event.preventDefault() })
onStack('click', event => {
  const tick = event.button === 0 && tickOf(event)
  if (!tick) return
  // The author looks at the task, wherever the caret is.
  holdCaretStill()
  tickAt(Number(lineOf(tick)!.dataset.block))
})
