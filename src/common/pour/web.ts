/**
 * A web or mail address in running text. Punctuation that ends a sentence and the brackets or quotation marks around
 * an address stay outside; a bare scheme is none.
 */
export const WEB = /(?<![\w@])(?:https?:\/\/|www\.)[^\s<>()[\]{}"'`]*[^\s<>()[\]{}"'`.,;:!?]|(?<![\w.@-])[\w.+-]+@[\w-]+(?:\.[\w-]+)*\.[a-z]{2,}/gi

/** What an address in the text opens. One without a scheme is never opened unencrypted. */
export function hrefOf(found: string): string {
  if (/^https?:\/\//i.test(found)) return found
  return found.includes('@') ? `mailto:${found}` : `https://${found}`
}
