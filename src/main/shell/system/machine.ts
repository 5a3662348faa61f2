import { execFileSync } from 'node:child_process'
import { homedir } from 'node:os'
import { join } from 'node:path'

/** The author's preferred languages in their own order, as language tags; Chromium's own list says nothing of them. */
export function systemLanguages(env = process.env): string[] {
  if (process.platform === 'darwin') return said('defaults', 'read', '-g', 'AppleLanguages').match(/[A-Za-z][\w-]+/g) ?? []
  if (process.platform === 'win32') return powershell('(Get-WinUserLanguageList).LanguageTag').split(/\s+/).filter(Boolean)
  const names = [...(env.LANGUAGE ?? '').split(':'), env.LC_ALL || env.LC_MESSAGES || env.LANG || '']
  const tags = names.map(name => name.replace(/[.@].*/, '').replace('_', '-')).filter(tag => /^[a-z]{2,3}(-|$)/.test(tag))
  return [...new Set(tags)]
}

/** Where the system keeps the author's documents, and what lies on the desktop. */
export function systemFolder(which: 'documents' | 'desktop'): string {
  const name = which === 'documents' ? 'Documents' : 'Desktop'
  const told = process.platform === 'linux' ? said('xdg-user-dir', name === 'Desktop' ? 'DESKTOP' : 'DOCUMENTS')
    : process.platform === 'win32' ? powershell(`[Environment]::GetFolderPath('${name === 'Desktop' ? 'Desktop' : 'MyDocuments'}')`)
    : ''
  return told || join(homedir(), name)
}

const powershell = (command: string) => said('powershell', '-NoProfile', '-Command', command)

/** What a program of the system prints, or nothing where it is not there. */
function said(program: string, ...args: string[]): string {
  try { return execFileSync(program, args, { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'], timeout: 5000 }).trim() }
  catch { return '' }
}
