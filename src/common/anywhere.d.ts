// What every world of the program has beside the language itself.
// `common` may lean on these few and on nothing else of Node or of a page.
declare function structuredClone<T>(value: T): T
declare const performance: { now(): number }
declare const crypto: { randomUUID(): string }
declare const console: { log(...parts: unknown[]): void; warn(...parts: unknown[]): void; error(...parts: unknown[]): void }
