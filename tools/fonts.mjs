// The shipped typefaces: taken out of the packages that carry them and laid beside the program, with the style sheets
// that declare them. Which book faces there are the program's own table says; packages and files are named after them.
import { copyFileSync, mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fromProgram } from './program.mjs'

const CUTS = [
  ['', 400, 'normal'],
  ['-Bold', 700, 'normal'],
  ['-Italic', 400, 'italic'],
  ['-BoldItalic', 700, 'italic'],
]
const SUBSETS = {
  latin: 'U+0000-00FF, U+0131, U+0152-0153, U+02BB-02BC, U+02C6, U+02DA, U+02DC, U+0304, U+0308, U+0329, U+2000-206F, U+20AC, U+2122, U+2191, U+2193, U+2212, U+2215, U+FEFF, U+FFFD',
  'latin-ext': 'U+0100-02BA, U+02BD-02C5, U+02C7-02CC, U+02CE-02D7, U+02DD-02FF, U+0304, U+0308, U+0329, U+1D00-1DBF, U+1E00-1E9F, U+1EF2-1EFF, U+2020, U+20A0-20AB, U+20AD-20C0, U+2113, U+2C60-2C7F, U+A720-A7FF',
}

const face = (family, file, weight, style, range) => `@font-face {
  font-family: '${family}';
  font-style: ${style};
  font-weight: ${weight};
  font-stretch: 100%;
  font-display: block;
  src: url('/fonts/${file}') format('woff2');${range ? `\n  unicode-range: ${range};` : ''}
}
`

/**
 * Copies every shipped face with its licence into `out` and writes beside them the sheets that declare them: `faces.css`
 * all, `interface.css` those that the interface itself is set in.
 */
export async function layFonts(root, out) {
  const { BOOK_FACES } = await fromProgram('common/faces.ts')
  mkdirSync(out, { recursive: true })
  const packages = join(root, 'node_modules')
  let books = ''
  let own = ''
  for (const faces of Object.values(BOOK_FACES)) {
    const family = faces.split("'")[1]
    const stem = family.replaceAll(' ', '')
    const pack = family.toLowerCase().replaceAll(' ', '-')
    for (const [cut, weight, style] of CUTS) {
      for (const [subset, range] of Object.entries(SUBSETS)) {
        const file = `${stem}${cut}-${subset}.woff2`
        copyFileSync(join(packages, '@fontsource', pack, 'files', `${pack}-${subset}-${weight}-${style}.woff2`), join(out, file))
        const declared = face(family, file, weight, style, range)
        if (stem === 'SourceSerif4' && !cut) own += declared
        else books += declared
      }
    }
    copyFileSync(join(packages, '@fontsource', pack, 'LICENSE'), join(out, `LICENSE-${stem}.txt`))
  }
  for (const [subset, range] of Object.entries(SUBSETS)) {
    const file = `Roboto-${subset}.woff2`
    copyFileSync(join(packages, '@fontsource-variable/roboto/files', `roboto-${subset}-wght-normal.woff2`), join(out, file))
    own += face('Roboto', file, '400 500', 'normal', range)
  }
  copyFileSync(join(packages, '@fontsource-variable/roboto/LICENSE'), join(out, 'LICENSE-Roboto.txt'))
  copyFileSync(join(packages, '@fontsource/material-symbols-rounded/files/material-symbols-rounded-latin-400-normal.woff2'), join(out, 'MaterialSymbolsRounded.woff2'))
  copyFileSync(join(packages, '@fontsource/material-symbols-rounded/LICENSE'), join(out, 'LICENSE-MaterialSymbolsRounded.txt'))
  own += face('Material Symbols Rounded', 'MaterialSymbolsRounded.woff2', 400, 'normal', '')
  writeFileSync(join(out, 'faces.css'), books + own)
  writeFileSync(join(out, 'interface.css'), own)
}
