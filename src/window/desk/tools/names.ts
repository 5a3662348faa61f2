import type { ToolNow, ToolSetNow } from '../../../common/toolbar'
import { contextSaid, t } from '../../page'

/** A tool's name in the interface language. */
export const toolName = (tool: ToolNow): string => tool.owner === undefined ? t(tool.label) : contextSaid(tool.label)

/** A set's name: the author's own, or the interface language's for one of the program's. */
export const setName = ({ id, named, name }: Pick<ToolSetNow, 'id' | 'named' | 'name'>): string => named ? name! : t(`toolset.${id}`)
