/** So long after the last notch of the wheel a new one starts from where the row stands, in milliseconds. */
const GOAL_KEEPS = 500

/** Lets the wheel roll a row sideways. A row that fits leaves the wheel to what lies under it. */
export function rollByWheel(row: HTMLElement): void {
  let goal = 0
  let rolled = -Infinity
  row.addEventListener('wheel', event => {
    const room = row.scrollWidth - row.clientWidth
    if (!event.deltaY || room <= 0) return
    event.preventDefault()
    // A smooth roll still under way would swallow a notch that started from where the row stands.
    const from = event.timeStamp - rolled < GOAL_KEEPS ? goal : row.scrollLeft
    goal = Math.max(0, Math.min(from + event.deltaY, room))
    rolled = event.timeStamp
    row.scrollTo({ left: goal, behavior: 'smooth' })
  }, { passive: false })
}

/** Lets a row of tools roll in one line that fades where it goes on. Answers what looks at its ends again after a change of the tools. */
export function rollTools(row: HTMLElement): () => void {
  // The slack keeps a row that fits from fading at a fractional zoom.
  const paintEdges = () => {
    const { scrollLeft, clientWidth, scrollWidth } = row
    row.classList.toggle('more-left', scrollLeft > 1)
    row.classList.toggle('more-right', scrollLeft + clientWidth < scrollWidth - 1)
  }
  row.classList.add('rolls')
  row.addEventListener('scroll', paintEdges)
  new ResizeObserver(paintEdges).observe(row)
  rollByWheel(row)
  return paintEdges
}
