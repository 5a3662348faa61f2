export { desk, doing, type DeskStep } from './desk'
export { addThemes, palettesNow, shippedPalettes } from './palettes'
export { BACKUP_AGE, BACKUP_EVERY, BACKUP_KEEP, BACKUP_KEEP_MAX, BACKUP_KEEP_MIN, CATEGORIES, langs, VALID } from './record'
export { all, closeStep, folder, KIND, load, put, reset, set, stood, takeTheme, type SettingsStep } from './store'
