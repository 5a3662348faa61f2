export const two = (value: number) => String(value).padStart(2, '0')

/** A backup's name: its local time to the minute, without a colon. */
export function stampOf(time: Date): string {
  const day = [String(time.getFullYear()).padStart(4, '0'), two(time.getMonth() + 1), two(time.getDate())].join('-')
  return `${day} ${two(time.getHours())}-${two(time.getMinutes())}`
}

const NAME = /^(\d{4})-(\d\d)-(\d\d) (\d\d)-(\d\d)(?:-(\d\d))?$/

/** The time a backup's name stands for, or null for a name the program never gave. */
export function timeOf(name: string): number | null {
  const [, year, month, day, hour, minute, second = 0] = NAME.exec(name)?.map(Number) ?? []
  return year === undefined ? null : new Date(year, month - 1, day, hour, minute, second || 0).getTime()
}
