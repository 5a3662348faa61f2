export { wayIn } from './firststart'
export { firstLangs, gaps, speakSystemLanguage, weightOf } from './languages'
export { dropPack, fetchGrammar, freshen, syncGrammar } from './packages'
export { check, go, run, why } from './update'
