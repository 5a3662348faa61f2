import type { Poured, PourSpec } from '../../common/export'
import type { Plain } from '../../common/port'
import './ground.css'
import { api } from '../page/api'
import { run } from '../page/run'
import { syncEditors, watchKinds } from '../pour'
import { pourBook } from './book'
import './export.css'
import { redrawn } from './redraw'

// The page nobody sees: it lays a whole volume onto one stack of sheets, and what stands here then is printed.

watchKinds()

api.export.onPour(async order => {
  // What an add-on cannot draw here stands as its words.
  await run('The add-ons of the paper', syncEditors())
  const answer = await pourBook(order as unknown as PourSpec).catch((fault: Error): Poured => {
    console.error('The pour failed:', fault.stack ?? fault)
    return { error: { code: 'pour', message: String(fault.message ?? fault) } }
  })
  api.export.poured(answer as unknown as Plain)
})

api.export.onRedraw(async (address, type) => {
  api.export.redrawn(await redrawn(address, type).catch(() => null))
})
