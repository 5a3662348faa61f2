// Good German prose out of Debian packages, as paragraphs: what games tell and describe, sayings and jokes, news, a handbook.
import { debianFiles, dingText } from '../sources.mjs'
import { page, paragraphsOf, translated } from './prose.mjs'

/** Sayings and jokes, each with who said it below. */
const sayings = bytes => bytes.toString('utf8').split(/\n%\n/).flatMap(text => text.split('\n').filter(line => !/^\s*(?:--|\s{10})/.test(line)).join('\n').split(/\n\s*\n/))
const lines = bytes => bytes.toString('utf8').split('\n')

const PACKAGES = [
  ['fortunes-de', /fortunes\/de\/[\w-]+$/, sayings], ['dasher-data', /training_german_DE\.txt$/, lines],
  ['cataclysm-dda-data', /\/de\/LC_MESSAGES\/cataclysm-dda\.mo$/, translated], ['wesnoth-1.16-data', /\/de\/LC_MESSAGES\/.*\.mo$/, translated],
  ['widelands-data', /\/de\/LC_MESSAGES\/.*\.mo$/, translated], ['gimp-help-de', /\/de\/.*\.html$/, page],
]

/** What nobody translated. */
const ENGLISH = /\b(?:the|of|you|with|this)\b/i
/** Every paragraph once that is a sentence at least. */
export const germanProse = () => paragraphsOf(PACKAGES).filter(text => !ENGLISH.test(text) && /[.!?…»“"]$/.test(text) && !/[{}\\|<>@=_[\]]|https?:|www\.|--\w|\$/.test(text))

/** The short sentences that a dictionary gives as examples: "Er kocht nicht besonders gut." */
export const germanExamples = () => [...new Set(dingText().split('\n').filter(line => !line.startsWith('#')).flatMap(line => line.split(' :: ')[0].split(/[|;]/))
  .map(text => text.replace(/\{[^}]*\}|\[[^\]]*\]|<[^>]*>|\([^)]*\)/g, '').replace(/\s+/g, ' ').trim())
  .filter(text => /^["„]?\p{Lu}.*[.!?]["“]?$/u.test(text) && text.split(' ').length > 2 && !/\.\.\.|\/|jd|etw/.test(text)))]
