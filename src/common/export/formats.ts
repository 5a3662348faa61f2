import type { ExportFormat } from './plan'

/** The program's own formats, in the order in which they are offered; `icon` is a sign of the icon typeface. */
export const FORMATS: readonly { id: ExportFormat; icon: string }[] = [
  { id: 'pdf', icon: 'picture_as_pdf' },
  { id: 'docx', icon: 'description' },
  { id: 'rtf', icon: 'article' },
  { id: 'epub', icon: 'menu_book' },
  { id: 'md', icon: 'code' },
  { id: 'html', icon: 'html' },
  { id: 'txt', icon: 'notes' },
]

/** In these a citation has become plain words, and a list of sources at the end would point at nothing. */
export const PLAINISH: readonly string[] = ['md', 'txt']
