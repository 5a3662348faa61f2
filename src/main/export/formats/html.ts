/*
 * Builds one HTML string out of the book's title lines and its chapters, with the stylesheet
 * written into the head. Each chapter passes through spokenChapters first and then markedChapter,
 * which gets the heading rank chosen here.
 */
import { languageOf } from '../../../common/volume'
import { markedChapter, styles } from './body'
import { esc, outlineOf, spokenChapters, type Writing } from './shared'

// The whole book as one page for any browser. Its pictures stay where they lie; the page points at them.

const CSS = `body { margin: 0; }
main { max-width: 34em; margin: 0 auto; padding: 3rem 1.5rem 6rem; line-height: 1.6; }
h1 { font-size: 1.9em; font-weight: normal; text-align: center; margin: 0 0 .4em; }
h2 { font-size: 1.4em; font-weight: normal; text-align: center; margin: 3em 0 1.5em; }
.sub, .by { text-align: center; text-indent: 0; margin: 0 0 .3em; }
.by { margin-bottom: 3em; }
p { margin: 0; text-indent: 1.4em; text-align: justify; }
h1 + p, h2 + p { text-indent: 0; }
hr { border: 0; border-top: 1px solid currentColor; margin: 1.2em 0; }
section + section { margin-top: 2em; }
h3, h4, h5 { text-align: left; margin: 1.6em 0 0.5em; line-height: 1.24; }
h3 { font-size: 1.28em; }
h4 { font-size: 1.12em; }
h5 { font-size: 1.02em; }
h3 + p, h4 + p, h5 + p { text-indent: 0; }
`

export function html({ chapters, book, plan, pictures, pieces }: Writing): string {
  const shown = new Map(pictures.map(picture => [picture.name, picture]))
  // A book title takes the h1, so chapters get rank 2 beneath it; with none, or an empty one, they
  // get rank 1.
  const rank = book?.title ? 2 : 1
  // Missing or empty fields are filtered out, or the join below would write them as blank lines.
  const front = [
    book?.title && `<h1>${esc(book.title)}</h1>`, book?.subtitle && `<p class="sub">${esc(book.subtitle)}</p>`, book?.author && `<p class="by">${esc(book.author)}</p>`,
  ].filter(Boolean)
  // All chapters share one page, so each gets a series of its own: the third has at = 2 and gets
  // "3-".
  const sections = spokenChapters(chapters, pieces).map((chapter, at) =>
    `<section>\n${markedChapter(chapter, { epub: false, rank, out: outlineOf(chapter, book, plan), pictures: shown, series: `${at + 1}-` })}\n</section>`)
  // The declared charset has to match the bytes, which Buffer.from in index.ts encodes as UTF-8.
  return `<!doctype html>
<html lang="${languageOf(book)}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${esc(book?.title || chapters[0]?.title)}</title>
<style>
${styles(CSS, book)}</style>
</head>
<body>
<main>
${[...front, ...sections].join('\n')}
</main>
</body>
</html>
`
}
