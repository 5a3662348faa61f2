/*
 * Turns a wish into the command line of a dialog program and its printed lines back into paths.
 * Each platform has its own way to pass the wish on, but all of them end in the same function,
 * which starts the program and splits what it prints. A wish to save takes one more step
 * afterwards, which settles the file's ending.
 */
import { execFile } from 'node:child_process'
import { existsSync } from 'node:fs'
import { basename, delimiter, extname, join } from 'node:path'
import type { Wish } from '../signs'

/** Asks with the desktop's own dialog; the answer is the paths, none when dismissed. */
export type DesktopDialog = (wish: Wish) => Promise<string[]>

/** The dialog this desktop has, through a program that is there; null where none is. */
export function desktopDialog(): DesktopDialog | null {
  // Which program serves is decided once, here, and kept in the returned function; only saving is
  // led through the check of the ending.
  const dialog = found()
  return dialog && (wish => wish.kind === 'save' ? save(dialog, wish) : dialog(wish))
}

/**
 * These dialogs take a name as it is typed, and a file without its ending opens in nothing. Where the whole name stands
 * already, the dialog comes once more with it, for only it asks whether a file may be replaced.
 */
async function save(dialog: DesktopDialog, wish: Wish & { kind: 'save' }): Promise<string[]> {
  const [path] = await dialog(wish)
  // With the extension "md", "Notes.MD" passes as it is, while "Notes.v2" goes on and becomes
  // "Notes.v2.md".
  if (!path || extname(path).toLowerCase() === `.${wish.extension}`) return path ? [path] : []
  const whole = `${path}.${wish.extension}`
  // In the second round the dialog starts with the whole name, so confirming it returns above.
  // Another name typed there goes through the same check again.
  return existsSync(whole) ? save(dialog, { ...wish, name: whole }) : [whole]
}

function found(): DesktopDialog | null {
  if (process.platform === 'darwin') return wish => answer('osascript', ['-e', APPLE, ...appleArguments(wish)])
  // The wish travels as JSON in the variable WISH, so no part of it is read as PowerShell code.
  // Windows Forms dialogs need the single-threaded apartment that -STA gives.
  if (process.platform === 'win32') return wish => answer('powershell', ['-NoProfile', '-STA', '-Command', WINDOWS], { ...process.env, WISH: JSON.stringify(wish) })
  const has = (program: string) => (process.env.PATH ?? '').split(delimiter).some(folder => existsSync(join(folder, program)))
  if (has('zenity')) return wish => answer('zenity', ['--title=Calvenor Writing', ...zenityArguments(wish)])
  if (has('kdialog')) return wish => answer('kdialog', ['--title', 'Calvenor Writing', ...kdialogArguments(wish)])
  return null
}

// Titles and names are the author's, so they go as arguments or in the environment and never through a shell.
const answer = (program: string, args: string[], env = process.env) => new Promise<string[]>(done => {
  // A dialog that is dismissed ends with an error code, so it gives an empty list, as does a
  // program that cannot start. The filter drops the empty piece after the last line break.
  execFile(program, args, { encoding: 'utf8', env, maxBuffer: 1 << 24 }, (fault, out) => done(fault ? [] : out.split(/\r?\n/).filter(Boolean)))
})

/**
 * For "md" and "txt" this gives "*.md *.MD *.txt *.TXT", since these filters can tell capitals
 * from small letters.
 */
const patterns = (extensions: string[]) => extensions.flatMap(ending => [`*.${ending}`, `*.${ending.toUpperCase()}`]).join(' ')

export function zenityArguments(wish: Wish): string[] {
  // The slash at the end makes the dialog open inside the folder instead of selecting it in its
  // parent.
  if (wish.kind === 'folder') return ['--file-selection', '--directory', ...(wish.start ? [`--filename=${wish.start}/`] : [])]
  if (wish.kind === 'save') {
    return ['--file-selection', '--save', '--confirm-overwrite', `--filename=${wish.name}`, `--file-filter=${wish.label} | ${patterns([wish.extension])}`]
  }
  // Zenity parts several paths with "|" unless told otherwise; the answer is split at line breaks,
  // so it must part them so.
  return ['--file-selection', ...(wish.many ? ['--multiple', '--separator=\n'] : []), `--file-filter=${wish.label} | ${patterns(wish.extensions)}`]
}

export function kdialogArguments(wish: Wish): string[] {
  if (wish.kind === 'folder') return ['--getexistingdirectory', wish.start ?? '.']
  if (wish.kind === 'save') return ['--getsavefilename', wish.name || '.', `${wish.label} (${patterns([wish.extension])})`]
  // Without --separate-output the paths would come on one line, parted by spaces.
  return ['--getopenfilename', '.', `${wish.label} (${patterns(wish.extensions)})`, ...(wish.many ? ['--multiple', '--separate-output'] : [])]
}

/**
 * Dismissing a dialog raises an error here, which makes osascript fail and so yields no paths.
 * Several files are printed one to a line.
 */
const APPLE = `on run argv
  set kind to item 1 of argv
  if kind is "folder" then
    if (count of argv) > 1 then return POSIX path of (choose folder default location (POSIX file (item 2 of argv)))
    return POSIX path of (choose folder)
  end if
  if kind is "save" then return POSIX path of (choose file name default name (item 2 of argv))
  set many to item 2 of argv is "many"
  set chosen to choose file of type (items 3 thru -1 of argv) multiple selections allowed many
  if not many then return POSIX path of chosen
  set paths to ""
  repeat with one in chosen
    set paths to paths & POSIX path of one & linefeed
  end repeat
  return paths
end run`

/**
 * The order must match the item numbers the script reads: the kind first, then the start folder,
 * the name, or "many" or "one" with the extensions after it. A name to save may be a whole path in
 * the second round, and the script wants only its last part.
 */
function appleArguments(wish: Wish): string[] {
  if (wish.kind === 'folder') return ['folder', ...(wish.start ? [wish.start] : [])]
  return wish.kind === 'save' ? ['save', basename(wish.name)] : ['files', wish.many ? 'many' : 'one', ...wish.extensions]
}

/**
 * The output is set to UTF-8 because that is how the answer is decoded; names beyond ASCII would
 * be garbled otherwise.
 */
const WINDOWS = `
Add-Type -AssemblyName System.Windows.Forms
[Console]::OutputEncoding = [Text.Encoding]::UTF8
$wish = $env:WISH | ConvertFrom-Json
if ($wish.kind -eq 'folder') {
  $dialog = New-Object Windows.Forms.FolderBrowserDialog
  if ($wish.start) { $dialog.SelectedPath = $wish.start }
  if ($dialog.ShowDialog() -eq 'OK') { $dialog.SelectedPath }
} elseif ($wish.kind -eq 'save') {
  $dialog = New-Object Windows.Forms.SaveFileDialog
  $dialog.FileName = $wish.name
  $dialog.DefaultExt = $wish.extension
  $dialog.Filter = $wish.label + '|*.' + $wish.extension
  if ($dialog.ShowDialog() -eq 'OK') { $dialog.FileName }
} else {
  $dialog = New-Object Windows.Forms.OpenFileDialog
  $dialog.Multiselect = $wish.many
  $dialog.Filter = $wish.label + '|' + (($wish.extensions | ForEach-Object { '*.' + $_ }) -join ';')
  if ($dialog.ShowDialog() -eq 'OK') { $dialog.FileNames }
}`
