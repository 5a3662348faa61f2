// What of the drawn page is needed without a page, too: an address in the text, and the head of a chapter.
export * from './heads'
export * from './web'
