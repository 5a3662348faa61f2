// What stands on the sheets and is more than running text: pictures, scene rules, lists, tables, links to other chapters,
// blank sheets and a sheet's own paper. And the list that offers them.
import { fill } from '../rooms'
import './addonkinds'
import './dropping'
import { insertsAsk } from './inserts'
import './keys'
import { besideSolid } from './keys/deleting'
import './links/crossing'
import { citeMenu, linkMenu } from './links/menu'
import { linkAtom } from './links/spans'
import { retitleLinks } from './links/titles'
import { THINGS } from './menu'
import './dragging'
import { dropPicked, markTaken } from './picking'
import { layImages } from './pictures'
import './tables/grips'
import './weblinks'

export { blankSheet, breakPlace, layBlankSheet } from './blanksheet'
export { hostUnder, placeOfHost, standBeside } from './hosts'
export { askChapterLink, goChapter } from './links/laying'
export { linkSpans } from './links/spans'
export { openOver, sheetRows, THINGS, thingMenu, type ThingMenu } from './menu'
export { pickElement } from './picking'
export { askImage, imageAt, layImages, pointPlace } from './pictures'
export { askSheetPaper, paperStep, textureOn } from './sheetpaper'
export { cellMenu } from './tables/menu'
export { cellNow, tableStep, widthStep } from './tables/edits'
export { openWeb } from './weblinks'

THINGS.push(linkMenu, citeMenu)
fill('blocks', { dropPicked, markTaken, layImages, linkAtom, besideSolid, insertsAsk, retitleLinks })
