import type { Asked } from '../../common/dialogs'
import { failed } from '../../common/records'
import { api, el, run, t } from '../page'
import { button, segment } from './form'
import { answer, buttonRow, content, dialog, faultLine, fitHeight, focusLater, holdLow, title } from './frame'
import './addonlog.css'

/** Room for the entries, in pixels, and for all that stands around them. */
const ROOM = { least: 100, most: 320, around: 206 }
const LEVELS = ['debug', 'info', 'warn', 'error'] as const
type Level = (typeof LEVELS)[number]
const SURFACES = ['workspace', 'panel', 'dialog', 'overlay', 'editor', 'net', 'worker']

export interface LogEntry { time: string; level: Level; surface: string; text: string }

/** The entries of an add-on's log. A line of another shape is read whole: what the file holds is what its author sees. */
const logEntries = (log: string): LogEntry[] => log.split('\n').filter(Boolean).map(line => {
  const [, time = '', word = '', surface = '', text = ''] = /^(\S+) (\S+) +(\S+) (.*)$/s.exec(line) ?? []
  const level = LEVELS.find(one => one === word.toLowerCase())
  return level ? { time, level, surface, text } : { time: '', level: 'info', surface: '', text: line }
})

/** What an add-on wrote down, newest last, with a choice of how much of it. Every word is a stranger's. */
export function renderAddonLog({ name, title: addon }: Asked<'addonLog'>, log: string | null): void {
  title.textContent = t('addon.log.title', { name: addon })
  const entries = logEntries(log ?? '')
  let floor = 0

  const filter = content.appendChild(segment(LEVELS.map((level, at) => ({ label: t(`addon.log.from.${level}`), on: at === floor, pick: () => { floor = at; paint() } }))))
  filter.setAttribute('role', 'group')
  filter.setAttribute('aria-label', t('addon.log.filter'))
  const box = content.appendChild(el('div', 'addonlog'))
  holdLow(box, ROOM)
  box.tabIndex = 0
  box.setAttribute('role', 'log')
  box.setAttribute('aria-label', title.textContent)

  function paint(): void {
    ;[...filter.children].forEach((one, at) => one.setAttribute('aria-pressed', String(at === floor)))
    const shown = entries.filter(({ level }) => LEVELS.indexOf(level) >= floor)
    box.replaceChildren(...shown.map(rowOf))
    if (!shown.length) box.append(el('p', 'none', t(log === null ? 'addon.log.unread' : 'addon.log.empty')))
    box.scrollTop = box.scrollHeight
  }

  const out = button(t('addon.log.export'))
  out.classList.add('aside')
  out.addEventListener('click', () => void run('Exporting the protocol', api.addon.exportLog(name, t('addon.log.file')).then(saved => {
    faultLine.hidden = !failed(saved)
    faultLine.textContent = failed(saved) ? t('addon.log.broke', { name: addon }) : ''
    fitHeight()
  })))
  const ok = button(t('dialog.ok'), 'primary')
  ok.addEventListener('click', () => answer(true))
  dialog.confirmButton = ok
  buttonRow.append(out, ok)
  paint()
  // Only once it has its place can it be rolled.
  requestAnimationFrame(() => { box.scrollTop = box.scrollHeight })
  focusLater(ok)
}

function rowOf({ time, level, surface, text }: LogEntry): HTMLElement {
  const at = new Date(time)
  const row = el('div', `entry ${level}`)
  row.append(
    el('span', 'time', Number.isNaN(at.getTime()) ? '' : at.toLocaleTimeString()), el('span', 'level', t(`addon.log.level.${level}`)),
    el('span', 'from', SURFACES.includes(surface) ? t(`addon.log.surface.${surface}`) : surface), el('span', 'mono', text.replaceAll('\\n', '\n')),
  )
  return row
}
