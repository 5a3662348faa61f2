export { readJson, writeJson } from './json'
export { copyBeside, errorKind, renameSync, rescue, writeFile } from './whole'
