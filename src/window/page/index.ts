// What every page of the program is built from. `startPage` comes first in a page's script, before any listener.
import './page.css'
import { watchWindowButtons } from './frame'
import { readCommandAsCtrl } from './keyboard'
import { dropStrayPresses } from './strays'
import { watchTips } from './tooltips'

export { addonMarks, markTag, verifiedSign, type AddonMark } from './addonmarks'
export { api } from './api'
export { askDialog } from './ask'
export { paintAtRest, watchPresses } from './atrest'
export { addonImports, addonTypesSaid, carriesFile, fontPaths, hovered, imagePaths, importTable, pickWords, showNoWord, watchImportTypes, wordPaths, type Hovered } from './drops'
export { clockOf, type Clock } from './clock'
export { el, iconSpan } from './elements'
export { findBox, fold, markHits, needleOf } from './finding'
export { say, startFrame, veiled } from './frame'
export { commandsHeld, holdsText, hotkey, keyCaps, keyHint, keyOf, keyText, setCommands, setKeys, writes } from './keyboard'
export { backupBroke, notice, sayIfBroke, tellAddonNotices, tellOwnWork } from './notices'
export { onKey, onSelection, tellAll } from './hearing'
export { followOver, watchOver } from './over'
export { renameInPlace } from './rename'
export { run } from './run'
export { chooseFonts, fontFault } from './choosefonts'
export { sourceSaid } from './sourcesaid'
export { hideStrip, hideStripAfter, notify, realPress, showStrip, thisStripStands, unnotify, type Held, type Line, type Press, type StripButton } from './strip'
export { forgetPress } from './strays'
export { keepTabInside } from './taborder'
export { applyTexts, capped, contextSaid, lang, loadTexts, megabytes, number, relativeTime, setTexts, t, textsReady, withTexts, type Values } from './texts'
export { applyTheme, inkShown, markShown, modeNow, onSystemMode, paperColour, readPalettes, themeName } from './theme'
export { acceptDrop, clearCover, coverRows, holdTileMarks, tileFoot, tileMark, type TileMark, type TileThing } from './tiles'
export { hideTip, readable, showTip } from './tooltips'
export { addedFonts, cssFamily, faceEntries, faceOf, fontIds, fontLabel, knownFace, loadAddedFaces, loadUserFonts, userFont, userFonts } from './userfaces'

/** What every page hears, whatever stands on it: the Mac's Command key, tooltips, its drawn window buttons. */
export function startPage(): void {
  dropStrayPresses()
  readCommandAsCtrl()
  watchTips()
  watchWindowButtons()
  // The typefaces come while the page still reads what it has to show, so that no sign stands there as a word.
  for (const face of ['13px Roboto', "23px 'Source Serif 4'", "20px 'Material Symbols Rounded'"]) void document.fonts.load(face).catch(() => {})
}
