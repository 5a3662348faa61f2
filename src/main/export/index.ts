// The finished book: a volume leaves the program in the formats its author hands on.
export { chapterTexts } from './copies'
