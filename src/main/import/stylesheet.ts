import type { SaidSettings } from '../../common/importing'

// The little that is read out of a book's style sheets: how its body text is set, and which classes stand for marks.

export interface Marked { b?: boolean; i?: boolean; u?: boolean; d?: boolean }

interface Rule { selectors: string[]; value(name: string): string | null }

/** The rules of a sheet in order. Nesting is not read: the head of an at-rule takes the first rule in it along. */
function rulesOf(sheet: string): Rule[] {
  const [first, ...rest] = sheet.split('/*')
  const bare = first + rest.map(part => part.includes('*/') ? part.slice(part.indexOf('*/') + 2) : '').join('')
  return bare.split('}').flatMap(rule => {
    const brace = rule.indexOf('{')
    if (brace < 0) return []
    const lines = rule.slice(brace + 1).split(';').map(line => line.split(':'))
    return [{
      selectors: rule.slice(0, brace).split(',').map(selector => selector.trim().toLowerCase()),
      value: name => lines.find(([own]) => own.trim().toLowerCase() === name)?.slice(1).join(':').trim() ?? null,
    }]
  })
}

const numberIn = (value: string): number => parseFloat(/-?[\d.]+/.exec(value)?.[0] ?? '0') || 0

/** How the book opens its paragraphs and how far its lines stand apart, as far as the sheets say so for body text. */
export function looksOf(sheets: readonly string[]): Pick<SaidSettings, 'paragraphs' | 'lineHeight'> {
  let indent: number | null = null
  let space = 0
  let line = 0
  for (const { selectors, value } of sheets.flatMap(rulesOf)) {
    if (!selectors.some(selector => ['p', 'body', 'html'].includes(selector))) continue
    if (selectors.includes('p')) {
      const own = value('text-indent')
      if (own !== null) indent = parseFloat(own) || 0
      const margin = value('margin-bottom') ?? value('margin-top') ?? value('margin')
      // Of `0 1em` the air stands at the sides.
      if (margin !== null) space = Math.max(space, numberIn(margin))
    }
    // Only a factor: with a unit it says nothing without the size of the type.
    const height = value('line-height')
    if (height !== null && /^[\d.]+$/.test(height)) line = parseFloat(height)
  }
  const factor = Math.round(line * 20) / 20
  return {
    ...indent !== null && indent > 0 && { paragraphs: 'indent' as const },
    ...indent === 0 && space > 0 && { paragraphs: 'space' as const },
    ...factor >= 1 && factor <= 3 && { lineHeight: factor },
  }
}

/** The marks that a declaration block gives a passage. */
export function marksIn(value: (name: string) => string | null): Marked {
  const weight = value('font-weight')?.toLowerCase()
  const style = value('font-style')?.toLowerCase()
  const line = (value('text-decoration') ?? value('text-decoration-line'))?.toLowerCase()
  return {
    ...weight && { b: /^bold/.test(weight) || Number(weight) >= 600 }, ...style && { i: /^(?:italic|oblique)/.test(style) },
    ...line && { u: line.includes('underline'), d: line.includes('line-through') },
  }
}

/** Many programs write a bold word as a passage of a class. The marks of each such class. */
export function markClasses(sheets: readonly string[]): Map<string, Marked> {
  const classes = new Map<string, Marked>()
  for (const { selectors, value } of sheets.flatMap(rulesOf)) {
    const names = selectors.flatMap(selector => /^(?:span|a|font)?\.([^\s.:#>+~[]+)$/.exec(selector)?.[1] ?? [])
    const marks = names.length ? marksIn(value) : {}
    if (Object.keys(marks).length) for (const name of names) classes.set(name, { ...classes.get(name), ...marks })
  }
  return classes
}
