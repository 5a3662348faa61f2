import { stepsOf, type Apply } from '../../common/steps'

/** Something the author did at the desk that can be taken back; its kind says who knows how. */
export interface DeskStep {
  kind: string
  name?: string
  owner?: string
  /** Said of the step that answers one put back: that changed nothing, and the next step is the one that is meant. */
  idle?: boolean
}

const KINDS = new Map<string, Apply<DeskStep>>()

/** Registers how steps of a kind are put into effect. Applying one writes, and pushes no step of its own. */
export function doing<S extends DeskStep>(kind: S['kind'], apply: Apply<S>): void {
  KINDS.set(kind, apply as unknown as Apply<DeskStep>)
}

/**
 * The one stack of everything the author did that is neither text nor chapter order: settings, the library, covers,
 * add-ons' values. It lives here because the window that did it may be gone when it is taken back. Push only what
 * reached the disk, and only where something changed.
 */
export const desk = stepsOf<DeskStep>(step => {
  const apply = KINDS.get(step.kind)
  if (apply) return apply(step)
  console.warn(`No way back for a step of kind "${step.kind}".`)
  return false
})

/** Takes back, or brings forward again, the next step that changes something. */
export async function walkDesk(way: 'undo' | 'redo'): Promise<DeskStep | false> {
  for (;;) {
    const step = await desk[way]()
    const answer = way === 'undo' ? desk.ahead : desk.back
    if (step === false || !answer.at(-1)?.idle) return step
  }
}
