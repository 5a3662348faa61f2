import { dialogSpec, type Answered, type Asked, type DialogKind } from '../../common/dialogs'
import { api } from './api'

/** Opens a dialog over this window and waits for its answer; null where the author dismissed it. */
export const askDialog = async <Kind extends DialogKind>(kind: Kind, question: Asked<Kind>): Promise<Answered<Kind>> =>
  await api.dialog.open(dialogSpec(kind, question)) as Answered<Kind>
