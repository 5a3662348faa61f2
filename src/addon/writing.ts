import type { layings } from './laying'
import { markings } from './marking'
import type { Road } from './road'

/** What an add-on may know of the author's book and do in it. A dialog veils the places where rows and marks would stand. */
export function writing(road: Road, rows: ReturnType<typeof layings>['writing'] | null) {
  if (!rows) return {}
  const { badge, treeBadge } = markings({ ...road, warn: road.log.warn })
  return { ...rows, library: { badge }, treeBadge }
}
