// The chapter document: its records, its file, places in it and every edit of it.
export * from './doc'
