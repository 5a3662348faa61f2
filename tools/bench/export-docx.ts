// Prints what a novel of 100,000 words costs on its way into a Word document, and what pandoc takes for it: `export-docx <median> ms`.
import { measure } from './export/written'

await measure('docx')
