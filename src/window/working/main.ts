import '../page/forged'
import './first'
// The rooms, which hang themselves into the window (see rooms.ts). A new one adds its line here.
import './volumes'
import '../desk'
import './workspace'
import './addons'

import './working.css'
import { veiled, watchImportTypes } from '../page'
import { watchQuestions } from './ask'
import { watchKeys } from './commands'
import { watchChanges } from './follow'
import { watchFontDrops } from './fonts'
import { watchRail } from './rail'
import { watchGear } from './settingswindow'
import { start } from './start'
import { watchWays } from './views'

// The page of the working window. What the window itself hears of keys comes last, after every room had its turn.
watchWays(veiled)
watchChanges()
watchQuestions()
watchFontDrops()
watchImportTypes()
watchRail()
watchGear()
watchKeys()
void start()
