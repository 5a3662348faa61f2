import start, { type Engine } from 'hunspell-asm/dist/cjs/lib/node/hunspell'

// Hunspell as it was compiled, asked without what its package wraps it in: that takes memory and gives it back for each
// word, and a manuscript has thousands of them.

export interface Hunspell {
  /** Whether the dictionary knows a word. */
  spell(word: string): boolean
  suggest(word: string): string[]
  /** Takes a word in; `like` is one of the dictionary that inflects as it does. */
  add(word: string, like?: string): void
  close(): void
}

/** The most bytes of a word that are handed over. Hunspell looks at none that is as long. */
const MOST = 1024

const ready = new Promise<[Engine]>(done => {
  // In a list, since the engine has a `then` of its own.
  const engine = start({ onRuntimeInitialized: () => queueMicrotask(() => done([engine])) })
})

/** Opens a dictionary from the bytes of its two files. */
export async function open(aff: Uint8Array, dic: Uint8Array): Promise<Hunspell> {
  const [{ FS, asm, _malloc, _free, allocateUTF8, stringToUTF8, UTF8ToString, getValue }] = await ready
  const files = Object.entries({ aff, dic })
  for (const [path, bytes] of files) FS.writeFile(path, bytes)
  const paths = files.map(([path]) => allocateUTF8(path))
  const made = asm.Hunspell_create(paths[0], paths[1])
  paths.forEach(_free)
  for (const [path] of files) FS.unlink(path)

  const [room, other] = [_malloc(MOST), _malloc(MOST)]
  const laid = (word: string, place = room): number => {
    stringToUTF8(word.normalize(), place, MOST)
    return place
  }
  return {
    spell: word => asm.Hunspell_spell(made, laid(word)) !== 0,
    suggest(word) {
      const count = asm.Hunspell_suggest(made, other, laid(word))
      const found = Array.from({ length: count }, (_, at) => UTF8ToString(getValue(getValue(other, '*') + at * 4, '*')))
      asm.Hunspell_free_list(made, other, count)
      return found
    },
    add(word, like) {
      asm.Hunspell_add(made, laid(word))
      if (like) asm.Hunspell_add_with_affix(made, laid(word), laid(like, other))
    },
    close() {
      asm.Hunspell_destroy(made)
      for (const place of [room, other]) _free(place)
    },
  }
}
