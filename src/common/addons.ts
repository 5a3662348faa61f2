// How an add-on and what it brings are named, wherever a name is stored or travels.

const NAME = '[a-z0-9][a-z0-9-]{1,63}'
const ADDON_ID = new RegExp(`^(?=.{5,64}$)${NAME}\\.(?!part$)${NAME}$`)
const ITEM_NAME = new RegExp(`^${NAME}$`)

/** Whether a text can name an add-on: `<publisher>.<name>`. */
export const isAddonId = (id: string): boolean => ADDON_ID.test(id)

/** Whether a text can name something that an add-on brings, within that add-on. */
export const isItemName = (name: string): boolean => ITEM_NAME.test(name)

/** Whether an id is that of something an add-on brings: the add-on's id, a slash and the name. */
export function isAddedId(id: string): boolean {
  const [addon, name, ...more] = id.split('/')
  return !more.length && name !== undefined && isAddonId(addon) && isItemName(name)
}
