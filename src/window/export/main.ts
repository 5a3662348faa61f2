import type { Poured, PourSpec } from '../../common/export'
import type { Plain } from '../../common/port'
import './ground.css'
import { api } from '../page/api'
import { run } from '../page/run'
import { syncEditors, watchKinds } from '../pour'
import { pourBook } from './book'
import './export.css'
import { showPart } from './parts'
import { redrawn } from './redraw'

// The page nobody sees: it lays a whole volume onto one stack of sheets, and what stands here then is printed.

watchKinds()

async function answer(pour: Promise<Poured>): Promise<void> {
  const poured = await pour.catch((fault: Error): Poured => {
    console.error('The pour failed:', fault.stack ?? fault)
    return { error: { code: 'pour', message: String(fault.message ?? fault) } }
  })
  api.export.poured(poured as unknown as Plain)
}

api.export.onPour(async order => {
  // What an add-on cannot draw here stands as its words.
  await run('The add-ons of the paper', syncEditors())
  await answer(pourBook(order as unknown as PourSpec))
})
api.export.onPart(part => answer(showPart(part)))

api.export.onRedraw(async (address, type) => {
  api.export.redrawn(await redrawn(address, type).catch(() => null))
})
