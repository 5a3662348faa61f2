/** The compiled Hunspell within its package, which describes only its wrapping. Texts and lists go in and out by address. */
declare module 'hunspell-asm/dist/cjs/lib/node/hunspell' {
  export interface Engine {
    FS: { writeFile(path: string, bytes: Uint8Array): void; unlink(path: string): void }
    asm: Record<`Hunspell_${'create' | 'destroy' | 'spell' | 'suggest' | 'free_list' | 'add' | 'add_with_affix'}`, (...values: number[]) => number>
    _malloc(bytes: number): number
    _free(address: number): void
    allocateUTF8(text: string): number
    stringToUTF8(text: string, address: number, most: number): void
    UTF8ToString(address: number): string
    getValue(address: number, type: '*'): number
  }
  export default function start(settings: { onRuntimeInitialized(): void }): Engine
}
