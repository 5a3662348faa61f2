import type { Entry } from './reading'

/** What is handed on at once, in bytes. */
const BLOCK = 1 << 18

export interface PdfWriter {
  write(number: number, entry: Entry): void
  /** Ends the file with its table. */
  end(catalog: number, info: number): void
  /** What has been written since it was asked last. */
  taken(): Uint8Array[]
}

/** Writes objects one after the other and remembers where each begins. */
export function writePdf(): PdfWriter {
  const starts: number[] = []
  const blocks: Uint8Array[] = []
  let small: Uint8Array[] = []
  let held = 0
  let size = 0
  const seal = () => {
    if (held) blocks.push(Buffer.concat(small))
    small = []
    held = 0
  }
  const lay = (piece: Uint8Array) => {
    size += piece.length
    // A picture goes on as it came.
    if (piece.length > BLOCK) {
      seal()
      blocks.push(piece)
      return
    }
    small.push(piece)
    held += piece.length
    if (held > BLOCK) seal()
  }
  const say = (text: string) => lay(Buffer.from(text, 'latin1'))

  // The second line tells whoever carries the file that it is none of text.
  say('%PDF-1.4\n%\xD3\xEB\xE9\xE1\n')
  return {
    write(number, { text, data }) {
      starts[number] = size
      say(`${number} 0 obj\n${text}`)
      data?.forEach(lay)
      say(data ? '\nendstream\nendobj\n' : '\nendobj\n')
    },
    end(catalog, info) {
      const table = size
      const rows = starts.slice(1).map(start => `${String(start).padStart(10, '0')} 00000 n \n`).join('')
      say(`xref\n0 ${starts.length}\n0000000000 65535 f \n${rows}trailer\n<</Size ${starts.length}\n/Root ${catalog} 0 R\n/Info ${info} 0 R>>\nstartxref\n${table}\n%%EOF\n`)
    },
    taken() {
      seal()
      return blocks.splice(0)
    },
  }
}
