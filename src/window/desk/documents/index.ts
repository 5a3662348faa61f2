// Documents on their way into the open volume, and the volume on its way out.
import { hotkey, run } from '../../page'
import { state } from '../../working'
import { useDesk } from '../../working/volumes'
import { fill } from '../rooms'
import './dropping'
import { exportBook, runExport } from './exporting'
import { applyImport, importFiles, pickAndImport, planImport, type ImportPlan } from './importing'

export { exportBook } from './exporting'
export { pickAndImport }

fill('documents', { pickAndImport, exportBook })
useDesk({
  applyImport: (paths, plan) => applyImport(paths, plan as ImportPlan),
  planImport, importFiles, pickAndImport, runExport,
})

window.addEventListener('keydown', event => {
  if (event.defaultPrevented || state.view !== 'manuscript' || !state.book || hotkey(event) !== 'import') return
  event.preventDefault()
  void run('Importing', pickAndImport())
})
