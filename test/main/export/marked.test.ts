/*
 * Checks the html and epub writers by their markup. Small writings are compared with exact text,
 * while the sample book is walked tag by tag to see that elements close in turn, ids are unique
 * and links lead somewhere. For an epub, packed first unzips the result into texts by file name,
 * and elements then turns a text into the list of tags that all reads attributes from. Every test
 * makes its own writing, so none depends on another having run.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { ANCHOR, CELL, SOFT, type Block, type Footnote, type Run } from '../../../src/common/editor'
import type { ExportVolume } from '../../../src/common/export'
import { epub } from '../../../src/main/export/formats/epub'
import { html } from '../../../src/main/export/formats/html'
import type { OutChapter, Writing } from '../../../src/main/export/formats/shared'
import { unzip } from '../../../src/main/files'
import { attr, walk } from '../../../src/main/import/xml'
import { everything, PNG, WEBP } from './everything'

const block = (runs: string | Run[], shape: Partial<Block> = {}): Block => ({ ...shape, runs: typeof runs === 'string' ? [{ t: runs }] : runs })
/**
 * The id differs from the title and has a blank in it. The files and items of the package are
 * still called ch001 and ch1, so those names do not come from the id.
 */
const chapter = (title: string, blocks: Block[], footnotes: Footnote[] = []): OutChapter => ({
  id: `id ${title}`, title, number: 1, unnumbered: false, role: null, titled: false, arabic: false, doc: { blocks, footnotes, notes: [], textures: [] },
})
/**
 * The defaults stand for the barest case: no book, no plan and no pictures. A test adds only what
 * it is about.
 */
const writing = (chapters: OutChapter[], more: Partial<Writing> = {}): Writing => ({ chapters, book: null, plan: null, pictures: [], ...more })
/**
 * The first picture doubles as the cover, which is why the package test looks for a cover.png.
 */
const whole = (): Writing => {
  const { chapters, book, pictures } = everything()
  return { chapters, book, pictures, plan: null, cover: pictures[0] }
}
/**
 * The id counts only within the footnotes of its chapter; without a note of that id the anchor
 * leads nowhere.
 */
const note = (id: string): Run => ({ t: ANCHOR, o: id })

/** The files of a package as texts. */
function packed(written: Writing): Map<string, string> {
  // The assertion also narrows the type, as unzip can return something without files.
  const read = unzip(epub(written))
  assert.ok('files' in read)
  return new Map([...read.files].map(([name, data]) => [name, Buffer.from(data).toString()]))
}

/**
 * Keeps the whole tag as written beside its name, because attr reads attributes out of that text.
 */
interface Tag { name: string; tag: string }
/**
 * Tags without the attribute add nothing to the list. The order is kept and duplicates stay, which
 * the check for unique ids relies on.
 */
const all = (tags: readonly Tag[], key: string) => tags.flatMap(({ tag }) => attr(tag, key) ?? [])

/** The elements of a markup in which each is closed in its turn and no id stands twice. */
function elements(markup: string): Tag[] {
  const tags: Tag[] = []
  // Works as a stack: a closing tag has to match the one opened last. One too many finds the stack
  // empty and fails as well, and one never closed is still there at the end.
  const open: string[] = []
  walk(markup, {
    open: (name, tag) => { tags.push({ name, tag }); open.push(name) },
    close: name => assert.equal(open.pop(), name),
    // Tab and line breaks may stay, other control characters may not. U+FFFC here would be an
    // anchor that no writer replaced.
    text: text => assert.doesNotMatch(text, /[\0-\x08\x0B\x0C\x0E-\x1F\uFFFC\uFFFE\uFFFF]/),
  })
  assert.deepEqual(open, [])
  const ids = all(tags, 'id')
  assert.equal(new Set(ids).size, ids.length)
  return tags
}

test('every paragraph of a chapter has its markup', () => {
  // With no bytes and a size of 0 by 0, the shape of the picture can only come from the ratio of
  // its block. The blank in the address is already escaped and must not be escaped again.
  const pictures = [{ name: 'sea.png', href: 'file:///a%20b/sea.png', extension: '.png', data: new Uint8Array(), wide: 0, high: 0 }]
  // What cannot be used is dropped and its text kept: the colour 'red', the language 'english' and
  // the link to 'gone' leave a bare x. Widths of 1 and 2 become 33.3% and 66.7%, and the three
  // cells over two columns are filled up with an empty one. A list that begins at depth 1 gets an
  // outer point without text to hold it.
  const cases: [blocks: Block[], markup: string][] = [
    [[block([{ t: 'A & ' }, { t: 'b', b: true, i: true, u: true, d: true, c: '#112233', l: 'en-GB' }, { t: '', m: '#FFFF00' }])],
      '<p>A &amp; <span lang="en-GB" xml:lang="en-GB" style="color:#112233"><strong><em><u><s>b</s></u></em></strong></span></p>'],
    [[block([{ t: SOFT }, { t: 'x', c: 'red', l: 'english', j: 'gone' }], { align: 'center' })], '<p style="text-align:center"><br/>x</p>'],
    [[block('q', { form: 'quote', align: 'right' }), block('', { rule: true }), block('')], '<blockquote><p style="text-align:right">q</p></blockquote>\n<hr/>\n<p></p>'],
    [[block('a', { form: 'ul' }), block('b', { form: 'ul', depth: 1 }), block('c')], '<ul>\n<li>a\n<ul>\n<li>b</li>\n</ul></li>\n</ul>\n<p>c</p>'],
    [[block('a', { form: 'ol', depth: 1 }), block('b', { form: 'ol' }), block('c', { form: 'ul' })],
      '<ol>\n<li style="display:block">\n<ol>\n<li>a</li>\n</ol></li>\n<li>b</li>\n</ol>\n<ul>\n<li>c</li>\n</ul>'],
    [[block('a', { form: 'todo', done: true }), block('b', { form: 'todo' })],
      '<ul class="tasks">\n<li class="task-list-item done"><span class="box">☑</span> <span class="text">a</span></li>\n'
      + '<li class="task-list-item"><span class="box">☐</span> b</li>\n</ul>'],
    [[block(['a', 'b', 'c'].join(CELL), { form: 'table', widths: [1, 2], aligns: ['', 'right'], source: 'S & T' })],
      '<p class="source">S &amp; T</p>\n<table>\n<colgroup><col style="width:33.3%"/><col style="width:66.7%"/></colgroup>\n'
      + '<tr><th>a</th><th style="text-align:right">b</th></tr>\n<tr><td>c</td><td></td></tr>\n</table>'],
    [[block('', { image: 'sea.png', width: 60, align: 'center', ratio: '16:9', source: 'Sea' })],
      '<p class="picture"><img src="file:///a%20b/sea.png" alt="" style="display:block;width:60%;max-width:151vh;margin-left:auto;margin-right:auto;aspect-ratio:16/9;object-fit:fill"/>'
      + '<span class="source" style="display:block;width:60%;max-width:151vh;margin-left:auto;margin-right:auto">Sea</span></p>'],
    [[block('', { image: 'gone.png' }), block('', { image: 'gone.png', source: 'Gone' })], '<p></p>\n<p><span class="source" style="display:block">Gone</span></p>'],
  ]
  for (const [blocks, markup] of cases) {
    const page = html(writing([chapter('K', blocks)], { pictures }))
    // Compares only what lies between the heading and the end of the section; 11 is the length of
    // the heading with its line break.
    assert.equal(page.slice(page.indexOf('<h1>K</h1>\n') + 11, page.indexOf('\n</section>')), markup)
  }
})

test('a page leads to every note and back, whatever the chapters count', () => {
  const page = html(whole())
  // The doctype and meta tags have no closing tag and would upset the stack in elements, so they
  // are taken out first.
  const tags = elements(page.replace(/<(?:!doctype|meta) .*>/g, ''))
  const links = all(tags, 'href')
  assert.ok(links.length > 12)
  const ids = new Set(all(tags, 'id'))
  // All is on one page, so each link is a # followed by an id.
  for (const link of links) assert.ok(ids.has(link.slice(1)), link)
  assert.match(page, /^<!doctype html>\n<html lang="en-US">[^]*<h1>Tides &amp; Times<\/h1>\n<p class="sub">/)
  // Harbour is the second chapter but counts as 1, as the prologue is not counted. The ids of
  // notes go by the place instead, hence fn2-1 below. With the title of the book as h1, chapters
  // move down to h2.
  assert.match(page, /<h2>Salt &amp; &lt;Harbour&gt;<\/h2>\n<h3>1\.1 Morning<\/h3>/)
  // A note with two anchors is one note, and the way back leads to the first.
  assert.equal(links.filter(link => link === '#fn2-1').length, 2)
})

test('a package is whole: all that is in it is listed, and all that it names is there', () => {
  // A zip entry begins with a header of 30 bytes, then its name. To find these 28 characters
  // there, mimetype has to be the first entry, stored uncompressed and without extra fields.
  const bytes = Buffer.from(epub(whole()))
  // What a file is, reading devices tell by its first bytes.
  assert.equal(bytes.toString('latin1', 30, 58), 'mimetypeapplication/epub+zip')
  const files = packed(whole())
  // Calling elements checks each file on the way. The folder is cut from the names because links
  // and the manifest are written relative to it.
  const read = new Map([...files].filter(([name]) => /\.(xhtml|opf|xml)$/.test(name)).map(([name, text]) => [name.replace('OEBPS/', ''), elements(text)]))
  const items = read.get('content.opf')!.filter(({ name }) => name === 'item')
  // The opf is left out, as it does not list itself, and so is what lies outside the folder.
  const inside = [...files.keys()].flatMap(name => name.startsWith('OEBPS/') && !name.endsWith('.opf') ? name.slice(6) : [])
  assert.deepEqual(all(items, 'href').sort(), inside.sort())
  const ids = new Set(all(items, 'id'))
  for (const named of [...all(items, 'fallback'), ...all(read.get('content.opf')!, 'idref')]) assert.ok(ids.has(named))
  assert.match(files.get('OEBPS/content.opf')!, new RegExp(`href="${WEBP}" media-type="image/webp" fallback="`))
  assert.match(files.get('OEBPS/content.opf')!, /<item id="cover" href="cover\.png" media-type="image\/png" properties="cover-image"\/>/)
  for (const [name, tags] of read) {
    if (!name.endsWith('.xhtml')) continue
    for (const link of [...all(tags, 'href'), ...all(tags, 'src')]) {
      // A link such as #fn2-1 has an empty file part and means the file it stands in, so name
      // takes its place below. One without a # has no place to check.
      const [file, place] = link.split('#')
      assert.ok(inside.includes(file || name), link)
      if (place) assert.ok(all(read.get(file || name)!, 'id').includes(place), link)
    }
  }
  assert.ok(all(read.get('ch002.xhtml')!, 'href').includes('ch004.xhtml'), 'a chapter leads to another one')
  assert.ok(all(read.get('ch005.xhtml')!, 'src').includes(PNG))
})

test('a library and the contents have a name for the book and for each chapter', () => {
  // The heading is not the first block, and has an anchor and a soft break in it. The name made
  // from it drops the one and turns the other into a space.
  const headed = [block('x'), block([{ t: 'Head' }, note('a'), { t: `${SOFT}& all` }], { form: 'h2' })]
  const chapters = [chapter('', [block('x')]), chapter('\u000B', headed), chapter('End', [block('')])]
  const files = packed(writing(chapters))
  const contents = [...files.get('OEBPS/nav.xhtml')!.matchAll(/<a href="ch0\d\d\.xhtml">(.*?)<\/a>/g)]
  // A title made of a control character counts as empty. The name then comes from the first
  // heading, or from the number if there is none.
  assert.deepEqual(contents.map(found => found[1]), ['1', 'Head &amp; all', 'End'])
  assert.match(files.get('OEBPS/ch001.xhtml')!, /<title>1<\/title>/)
  assert.match(files.get('OEBPS/content.opf')!, /<dc:title>Untitled<\/dc:title><dc:language>de-DE</)

  // A letter such as ü becomes a hyphen. A title that would leave nothing of itself gets twelve
  // hex digits instead, while an empty title and a missing one each have their own form.
  const cases: [title: string | undefined, identifier: RegExp][] = [
    ['Die Brücke', /^calvenor-die-br-cke$/], [undefined, /^calvenor-buch$/], ['', /^calvenor-$/], ['Мы', /^calvenor-[0-9a-f]{12}$/], ['언어', /^calvenor-[0-9a-f]{12}$/],
  ]
  const known = cases.map(([title, identifier]) => {
    const text = packed(writing(chapters, { book: { author: '', title, languages: ['en-US'] } })).get('OEBPS/content.opf')!
    const own = /<dc:identifier id="bookid">(.*?)</.exec(text)![1]
    assert.match(own, identifier)
    assert.match(text, /<dc:language>en-US</)
    return own
  })
  // Two titles without Latin letters must not end up with the same identifier, or a library could
  // take two books for one.
  assert.equal(new Set(known).size, known.length)
})

test('what an add-on draws in a chapter is told of the file, the author\'s own signs are not', () => {
  const one = chapter('K', [block([{ t: ANCHOR, formula: 'f' } as Run])])
  // The alt text looks like a tag on purpose. Without pieces it is only text, and must not get the
  // chapter listed as one with MathML.
  one.doc.elements = [{ id: 'f', kind: 'formula', alt: '<math>' }]
  // Pieces run parallel to the chapters, each a record of markup by element id.
  const item = (pieces: Writing['pieces']) => /<item id="ch1".*?>/.exec(packed(writing([one], { pieces })).get('OEBPS/content.opf')!)![0]
  assert.match(item([{ f: '<m:math xmlns:m="http://www.w3.org/1998/Math/MathML"/>' }]), / properties="mathml"/)
  assert.doesNotMatch(item(null), /properties/)
})

test('the bar of a quotation is as wide as on the paper, in points', () => {
  // The width stands in points as given, with 2pt as the default, the same as the 16 eighths in
  // the docx. At 0 there is no border at all, so nothing matches.
  const bar = (typeset: ExportVolume['typeset']) => /border-left: (\S+) solid/.exec(html(writing([], { book: { author: '', typeset } })))?.[1]
  assert.deepEqual([bar({}), bar({ quoteRule: 3.5 }), bar({ quoteRule: 0 })], ['2pt', '3.5pt', undefined])
})
