/**
 * Rows, list pages and commands by their ids that the program has no work behind yet. None of them stands in the
 * window, for an author must not find a control that does nothing. Whoever builds one takes its name out here.
 */
export const NOT_YET = new Set([
  // Rows.
  'update', 'backupMarkdown', 'backupText',
  // The list under the interface's language, and the project's list pages.
  // Commands and the fixed keys of commands.
  'annex', 'import', 'menubar', 'findText', 'finds',
])

/** Whether this build has what a row, a list page or a command stands for. */
export const stands = (id: string): boolean => !NOT_YET.has(id)
