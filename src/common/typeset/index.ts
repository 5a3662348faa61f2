// The typesetting canon: the settings a volume may deviate in, the values in force, and what may be stored.
export * from './canon'
export { breakName, ownRows, type TypesetVolume } from './breaks'
export { typesetDefault, typesetFace, typesetInto, typesetNow } from './force'
export type { Base, IntoOptions, Styled } from './force'
export * from './stored'
