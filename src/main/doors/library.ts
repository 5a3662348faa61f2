import { failed, type PictureSource } from '../../common/records'
import { reach } from '../files'
import {
  addImage, addProject, clearCover, clipImage, coverAt, createBook, createProject, folderTaken, hooks, imageFile, layDocs, listBooks, listProjects,
  orderBooks, pictureSize, preview, projectFolders, relocateProject, removeProject, renameProject, runBackup, setBook, setCover, setProject, trashBook, typedMoved,
} from '../library'
import type { Page } from '../shell/contract'
import { broadcast } from '../windows/desktop'
import { tuneBook } from './addons'
import type { Handlers } from './doors'

/** A write whose outcome other windows show: they hear of it before the one that asked has its answer. */
const changing = <A extends unknown[], R>(write: (...args: A) => R | Promise<R>) => async (_from: Page, ...args: A): Promise<R> => {
  const answer = await write(...args)
  if (!failed(answer)) broadcast('library.onChanged')
  return answer
}

/** A photograph is no message: the page reads it from the disk by itself. */
const lent = async (to: Page, file: string | null): Promise<PictureSource | null> =>
  file === null ? null : { address: await to.lend(file), size: pictureSize(file) }

/** The doors to the projects, their volumes and their backups. */
export const libraryDoors = {
  library: {
    async list() {
      hooks.tilesAsked()
      await Promise.all(projectFolders().map(reach))
      return listProjects()
    },
    add: (_from, dir) => addProject(dir),
    exists: (_from, parent, name) => folderTaken(parent, name),
    create: (_from, fields) => createProject(fields),
    rename: changing(renameProject),
    remove: (_from, dir, toTrash) => removeProject(dir, toTrash),
    relocate(_from, oldDir, newDir) {
      const found = relocateProject(oldDir, newDir)
      if (failed(found)) return found
      typedMoved(oldDir, newDir)
      broadcast('library.onFound', oldDir, newDir)
      return found
    },
    picture: (from, cover) => lent(from, coverAt(cover)),
  },
  books: {
    list(_from, dir) {
      hooks.tilesAsked()
      return listBooks(dir)
    },
    preview: (_from, bookDir) => preview(bookDir),
    create(_from, dir, title, kind, docs) {
      const made = createBook(dir, title, kind)
      // The volume stands, whatever becomes of the chapters its template lays into it.
      if (!failed(made) && Array.isArray(docs) && docs.length) layDocs(made.dir, docs)
      return made
    },
    cover: changing(setCover),
    image: (_from, bookDir, source) => addImage(bookDir, source),
    clipImage: (_from, bookDir) => clipImage(bookDir),
    picture: (from, bookDir, name) => lent(from, imageFile(bookDir, name)),
    clearCover: changing(clearCover),
    set: changing(setBook),
    tune: (_from, bookDir, values) => tuneBook(bookDir, values),
    order: changing((dir: string, dirs: string[]) => orderBooks(dir, dirs)),
    trash: changing(trashBook),
  },
  project: {
    set: changing(setProject),
    cover: changing(setCover),
    clearCover: changing(clearCover),
  },
  backup: { now: () => runBackup(true) },
} satisfies Handlers
