/*
 * Turns chapters into bare text: each block becomes one string, and ended joins them and folds
 * surplus empty lines. Only the words of the runs are read, so marks and note anchors drop out,
 * and the notes themselves are not written.
 */
import { SOFT, listOf, listSign, tableGrid, type Block } from '../../../common/editor'
import { ended } from './markdown'
import { captionLine, headText, outlineOf, spokenChapters, textOf, textual, type Outline, type Writing } from './shared'

/** Lined up in columns for a typeface whose letters are all of one width. */
function plainTable(block: Block): string {
  const rows = tableGrid(block).map(row => row.map(runs => textOf({ runs }).replaceAll(SOFT, ' ')))
  // The first row sets the columns; a cell missing from a shorter row counts as empty.
  const widths = rows[0].map((_, column) => Math.max(...rows.map(row => (row[column] ?? '').length)))
  // With widths 4 and 2, the cells "ab" and "c" are set four blanks apart, and the last padding is
  // trimmed.
  return rows.map(row => row.map((cell, column) => cell.padEnd(widths[column])).join('  ').trimEnd()).join('\n')
}

function plainBlock(block: Block, at: number, blocks: readonly Block[], out: Outline): string {
  if (block.rule) return '---'
  if (block.image) return captionLine(block, at, out)
  if (block.form === 'table') return [captionLine(block, at, out), plainTable(block)].filter(Boolean).join('\n\n')
  const body = textOf(block).replaceAll(SOFT, '\n')
  // Soft breaks are line breaks by now, so every line of the quotation is set in.
  if (block.form === 'quote') return body.replace(/^/gm, '    ')
  if (!listOf(block)) return headText(blocks, at, out) + body
  const sign = block.form === 'todo' ? block.done ? '[x]' : '[ ]' : listSign(blocks, at)
  return `${'  '.repeat(block.depth ?? 0)}${sign} ${body}`
}

/** The chapters as what can be read of them, and nothing else. */
export function plain({ chapters, book, plan, pieces }: Writing): string {
  const lines = book?.title ? [textual(book.title), ''] : []
  for (const chapter of spokenChapters(chapters, pieces)) {
    const { blocks } = chapter.doc
    const out = outlineOf(chapter, book, plan)
    lines.push(textual(chapter.title), '')
    blocks.forEach((block, at) => {
      lines.push(plainBlock(block, at, blocks, out))
      // Neighbouring list points stay together; an empty line follows the last one.
      if (!listOf(block) || !listOf(blocks[at + 1])) lines.push('')
    })
  }
  return ended(lines)
}
