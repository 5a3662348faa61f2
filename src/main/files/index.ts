export { readJson, replaceJson, standing, writeJson } from './json'
export { copyBeside, errorKind, renameSync, rescue, writeFile } from './whole'
export { MOST_BYTES, MOST_FILES, unzip, zip, type ZipEntry, type ZipFailure } from './zip'
