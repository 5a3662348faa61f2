import type { Api } from '../../common/bridge'

/** The bridge to the main process, which stands in every page of the program before its first script runs. */
export const { api } = globalThis as unknown as { api: Api }
