// A volume's tree of sections and chapters: walks, chapter roles, and the merge of two versions.
export * from './walks'
export * from './roles'
export { foundOnly, mergeTrees } from './merge'
