export { readJson, standing, writeJson } from './json'
export { copyBeside, errorKind, renameSync, replaceFile, rescue, writeFile } from './whole'
export { MOST_BYTES, MOST_FILES, unzip, zip, type ZipEntry, type ZipFailure } from './zip'
