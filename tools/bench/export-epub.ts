// Prints what a novel of 100,000 words costs on its way into an EPUB, and what pandoc takes for it: `export-epub <median> ms`.
import { measure } from './export/written'

await measure('epub')
