import { stepsOf, type Apply } from '../../common/steps'

/** Something the author did that can be taken back; its kind says who knows how. */
export interface Step {
  kind: string
  name?: string
  owner?: string
  /** Said of the step that answers one put back: that changed nothing, and the next step is the one that is meant. */
  idle?: boolean
}

const KINDS = new Map<string, Apply<Step>>()

/** Registers how steps of a kind are put into effect. Applying one writes, and pushes no step of its own. */
export function doing<S extends Step>(kind: S['kind'], apply: Apply<S>): void {
  KINDS.set(kind, apply as unknown as Apply<Step>)
}

/**
 * The one stack of everything the author did that is neither text nor chapter order: settings, the library, covers,
 * add-ons' values. It lives here because the window that did it may be gone when it is taken back. Push only what
 * reached the disk, and only where something changed.
 */
export const steps = stepsOf<Step>(step => {
  const apply = KINDS.get(step.kind)
  if (apply) return apply(step)
  console.warn(`No way back for a step of kind "${step.kind}".`)
  return false
})

/** Takes back, or brings forward again, the next step that changes something. */
export async function walkSteps(way: 'undo' | 'redo'): Promise<Step | false> {
  for (;;) {
    const step = await steps[way]()
    const answer = way === 'undo' ? steps.ahead : steps.back
    if (step === false || !answer.at(-1)?.idle) return step
  }
}
