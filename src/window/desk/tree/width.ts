import { viewBox } from '../../working'
import { sideColumn } from '../column'
import { treecol } from '../frame'

// The tree column left of the desk: how wide it stands, and whether it does.

const column = sideColumn({
  inner: treecol, setting: 'sidebarWidth', label: 'tree.width', wider: 'ArrowRight', shutClass: 'collapsed', property: '--treew',
  widthAt: x => x - viewBox('manuscript').getBoundingClientRect().left,
})
treecol.after(column.handle)

export const paintSide = column.paint

/** Shows or hides the column. */
export const switchSide = (): void => column.setOpen(!column.isOpen())
