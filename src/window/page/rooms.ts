/**
 * A table of what lower rooms call of higher ones, which they cannot import. Each room fills its row once and whole, when its
 * module loads; until then nobody may call it.
 */
export function roomTable<Rooms extends object>() {
  const rooms = {} as Rooms
  return { rooms, fill<Room extends keyof Rooms>(room: Room, given: Rooms[Room]): void { rooms[room] = given } }
}
