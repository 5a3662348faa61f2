/*
 * Walks a text from tag to tag with a stack of open elements and throws an assertion error,
 * quoting the surroundings, at the first fault. Checks on the whole text come first: forbidden
 * signs, loose ampersands and the collection of declared prefixes. The walk then relies on them
 * and ends when the root element closes.
 */
import assert from 'node:assert/strict'

/**
 * The sticky flag makes a match begin exactly at lastIndex, so a malformed tag fails there instead
 * of being skipped for a later one.
 */
const TAG = /<(?:(\/)([\w:.-]+)\s*|([\w:.-]+)((?:\s+[\w:.-]+="[^"<]*")*)\s*(\/?))>/y
const LOOSE = /&(?!(?:amp|lt|gt|quot|apos|#\d+|#x[\da-fA-F]+);)/
const NEVER = /[\0-\x08\x0B\x0C\x0E-\x1F\uFFFE\uFFFF]|\p{Cs}/u

/** Fails where a reader of XML would refuse the text: torn or crossing elements, undeclared prefixes, signs it cannot hold. */
export function wellFormed(xml: string, name = 'the text'): void {
  const near = (at: number) => `${name} near ${JSON.stringify(xml.slice(Math.max(0, at - 60), at + 60))}`
  assert.equal(NEVER.exec(xml)?.index, undefined, `${name} holds a sign that XML cannot`)
  assert.equal(LOOSE.exec(xml)?.index, undefined, `${name} holds a loose &`)
  const declared = new Set(['xml', 'xmlns', ...Array.from(xml.matchAll(/\sxmlns:([\w.-]+)=/g), ([, prefix]) => prefix)])
  const open: string[] = []
  let at = /^(?:<\?xml [^>]*\?>)?\s*(?:<!DOCTYPE [^>]*>)?\s*/.exec(xml)![0].length
  for (; at < xml.length; at = xml.indexOf('<', at)) {
    TAG.lastIndex = at
    const tag = TAG.exec(xml)
    assert.ok(tag, near(at))
    const [whole, closes, closed, opened, attributes, empty] = tag
    // In `<a><b></a>` the stack gives back b while the tag closes a, so crossing elements fail
    // here; a closing tag too many meets undefined.
    if (closes) assert.equal(closed, open.pop(), near(at))
    else {
      const names = Array.from(attributes.matchAll(/([\w:.-]+)="/g), ([, attribute]) => attribute)
      assert.equal(new Set(names).size, names.length, near(at))
      for (const used of [opened, ...names]) if (used.includes(':')) assert.ok(declared.has(used.split(':')[0]), near(at))
      if (!empty) open.push(opened)
    }
    at += whole.length
    // The root has closed, so whatever follows may only be white space, which the last assertion
    // checks.
    if (!open.length) break
  }
  assert.deepEqual([open, xml.slice(at).trim()], [[], ''], `${name} ends early`)
}
