import { startFrame, startPage, tellAddonNotices, tellOwnWork, watchOver } from '../page'

// Runs before any room is loaded: a listener laid earlier hears a key earlier, and the first must be the Mac's exchange
// of Command and the veil, which keeps every key from whatever lies under a dialog.
startPage()
startFrame()
tellOwnWork()
tellAddonNotices()
watchOver()
