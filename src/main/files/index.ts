export { readGiven, readJson, replaceJson, standing, writeJson } from './json'
export { CHAPTER_MOST, isFile, lookInto, PICTURE_MOST, readLater, readRegular, statFile } from './regular'
export { copyBeside, errorKind, renameSync, rescue, writeFile } from './whole'
export { MOST_BYTES, MOST_FILES, unzip, zip, type ZipEntry, type ZipFailure } from './zip'
