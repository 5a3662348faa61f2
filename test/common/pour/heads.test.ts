/*
 * Pins two steps of pouring a book out: headLines composes the lines above a chapter from the
 * volume's settings and the chapter's role, number and title, and WEB with hrefOf finds addresses
 * in text and makes them links.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { WEB, headLines, hrefOf, type HeadChapter, type HeadVolume } from '../../../src/common/pour'

/**
 * Stands in for the translator by answering the key itself, with the count behind it when values
 * are given.
 */
const t = (key: string, values?: Record<string, string | number>) => values ? `${key} ${values.count}` : key

test('the head of a chapter, by what the volume shows and what the chapter is', () => {
  // A title that already names the role, like 'Prolog.', suppresses the role line, and a binder
  // shows a head only for a titled chapter.
  const cases: [HeadVolume, Partial<HeadChapter>, string][] = [
    [{}, {}, 'Snow'],
    [{ chapterHead: 'count' }, {}, '4'],
    [{ chapterHead: 'count' }, { unnumbered: true }, 'Snow'],
    [{ chapterHead: 'both', countStyle: 'roman' }, {}, 'IV / Snow'],
    [{ chapterHead: 'both', countStyle: 'word' }, {}, 'export.chapter 4 / Snow'],
    [{ chapterHead: 'both' }, { title: '' }, '4 / '],
    [{ chapterHead: 'none' }, {}, '(none)'],
    [{ chapterHead: 'none' }, { role: 'prologue' }, '(none)'],
    [{}, { role: 'prologue' }, 'role.prologue / Snow'],
    [{}, { role: 'prologue', title: 'Prolog.' }, 'Prolog.'],
    [{}, { role: 'epilogue', title: '' }, 'role.epilogue'],
    [{ kind: 'binder', chapterHead: 'both' }, {}, '(none)'],
    [{ kind: 'binder' }, { titled: true, role: 'prologue' }, 'Snow'],
  ]
  for (const [volume, chapter, head] of cases) {
    const lines = headLines({ title: 'Snow', number: 4, ...chapter }, volume, t)
    // Joining makes the number of lines visible: '4 / ' is a number followed by an empty title
    // line.
    assert.equal(lines.map(line => line.text).join(' / ') || '(none)', head, JSON.stringify([volume, chapter]))
  }
})

test('addresses in running text, without the marks around them, and what they open', () => {
  // An empty expectation means that nothing may match. Several finds in one text are joined by a
  // space.
  const cases: [string, string][] = [
    ['See https://snow.example/a?b=1, or', 'https://snow.example/a?b=1'],
    ['(www.snow.example/path).', 'https://www.snow.example/path'],
    ['<HTTP://snow.example> "www.snow.example"', 'HTTP://snow.example https://www.snow.example'],
    ['write to m.frost+book@post.snow.example!', 'mailto:m.frost+book@post.snow.example'],
    ['https:// www. xhttps://snow.example me@snow.e @www.snow.example', ''],
    ['www.snow.example\u00A0and', 'https://www.snow.example'],
  ]
  for (const [text, opens] of cases) assert.equal(Array.from(text.matchAll(WEB), ([found]) => hrefOf(found)).join(' '), opens, text)
})
