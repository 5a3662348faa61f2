import type { VolumeRecord } from '../../../common/records'

/** How the author wants documents to come in. The desk alone reads it. */
export type ImportPlan = Record<string, unknown>

/** What the shelf asks of the desk when a volume is opened, filled or taken out. The desk fills it when it loads. */
export interface Desk {
  /**
   * Reads the open volume's tree onto an emptied desk. `bare` lays no first document into an empty volume. Answers false
   * where another volume was opened meanwhile.
   */
  loadManuscript(bare: boolean): Promise<boolean>
  /** Opens the second half again, where the volume had one. */
  restoreHalves(): Promise<unknown>
  /** Reads documents and asks how they are to come in; null where that was refused or dismissed. */
  planImport(paths: string[], fresh: boolean): Promise<ImportPlan | null>
  /** Carries a planned import out into the open volume. */
  applyImport(paths: string[], plan: ImportPlan): Promise<unknown>
  /** Both at once, for documents on their way into a volume that stands. */
  importFiles(paths: string[]): Promise<unknown>
  pickAndImport(): Promise<unknown>
  /** Asks how a volume is to be written out, and does it. */
  runExport(book: VolumeRecord, place: { hasSelection: boolean; hasOpen: boolean; chapters: string[]; openId: string | null }): Promise<unknown>
}

const nothing = async () => null

export const desk: Desk = {
  loadManuscript: async () => true,
  restoreHalves: nothing, planImport: nothing, applyImport: nothing, importFiles: nothing, pickAndImport: nothing, runExport: nothing,
}

export const useDesk = (given: Partial<Desk>): void => void Object.assign(desk, given)
