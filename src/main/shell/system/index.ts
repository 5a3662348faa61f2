/*
 * Gathers the parts of this folder into the one object the rest of the program calls. Requests for
 * files go to the desktop's dialog if there is one and to the picker otherwise, while opening and
 * revealing pass through one gate that either acts or records. The quiet flag, fixed at the start,
 * decides both.
 */
import type { Plain, System, Window } from '../contract'
import type { Wish } from '../signs'
import type { Stage } from '../stage'
import { openClipboard } from './clipboard'
import { desktopDialog } from './dialogs'
import { mayBin, openOutside, revealFile, toBin } from './files'
import { systemFolder, systemLanguages } from './machine'
import type { Picker } from './picker'

interface Around {
  stage: Stage
  picker: Picker
  data: string
  quiet: boolean
  grantClipboard: () => Promise<unknown>
}

/** What the desktop gives the program. An unattended run asks nothing of it and writes down what it would have asked. */
export function openSystem({ stage, picker, data, quiet, grantClipboard }: Around): System {
  const asked: System['asked'] = []
  const dialog = quiet ? null : desktopDialog()
  const pick = (owner: Window, wish: Wish) => dialog ? dialog(wish) : picker.ask(owner, wish)
  const outside = async (act: string, target: Plain, fn: () => Promise<void>) => {
    if (quiet) asked.push({ act, target })
    else await fn()
  }
  // Finding the languages may start a program and wait for it, so it happens at the first call
  // only. Callers get a copy, and changing it leaves the kept list as it was.
  let languages: string[] | null = null

  return {
    asked,
    dark: stage.dark,
    onDark: fn => stage.on('dark', fn),
    languages: () => [...languages ??= systemLanguages()],
    folder: systemFolder,
    pickFiles: (owner, { label, extensions, many }) => pick(owner, { kind: 'files', label, extensions, many }),
    pickFolder: async (owner, start) => (await pick(owner, { kind: 'folder', start }))[0] ?? null,
    pickSave: async (owner, { name, label, extension }) => (await pick(owner, { kind: 'save', name, label, extension }))[0] ?? null,
    async bin(path) {
      // Even a quiet run moves files that lie below its data folder or the temporary folder; other
      // paths are only noted.
      if (!quiet || mayBin(path, data)) return toBin(path)
      asked.push({ act: 'bin', target: path })
    },
    open: target => outside('open', target, () => openOutside(target)),
    reveal: file => outside('reveal', file, () => revealFile(file)),
    ...openClipboard(stage, grantClipboard),
  }
}
