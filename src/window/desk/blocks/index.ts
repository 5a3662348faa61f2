// What stands on the sheets and is not running text: pictures, scene rules, blank sheets and a sheet's own paper.
import { fill } from '../rooms'
import './dropping'
import './moving'
import { dropPicked } from './picking'
import { imageAt, layImages } from './pictures'
import './weblinks'

export { blankSheet, breakPlace, layBlankSheet } from './blanksheet'
export { hostUnder, standBeside } from './hosts'
export { sheetMenu, THINGS, thingMenu, type SheetMenu, type ThingMenu } from './menu'
export { pickElement } from './picking'
export { imageItems, tookImage } from './picturemenu'
export { askImage, imageAt, layImages, pointPlace } from './pictures'
export { ruleItems, tookRule } from './rulestyle'
export { askSheetPaper, paperStep, textureOn } from './sheetpaper'
export { openWeb } from './weblinks'

fill('blocks', { dropPicked, layImages, imageAt })
