// What add-ons write into the open chapter, as one step that the author can take back.
export { writeChanges } from './writing'
