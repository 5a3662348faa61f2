import type { Heards } from '../../common/bridge'
import { broadcast } from '../windows/desktop'

/** Passes a write's answer on, and tells every window where it reached the disk. */
export async function told<A, K extends keyof Heards>(written: A | Promise<A>, kind: K, ...values: Heards[K]): Promise<A> {
  const answer = await written
  if (answer === true) broadcast(kind, ...values)
  return answer
}
