// Documents on their way into the open volume, and the volume on its way out.
import './dropping'

export { exportBook, runExport } from './exporting'
export { applyImport, importFiles, pickAndImport, planImport } from './importing'
