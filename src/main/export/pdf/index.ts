export { joinPdfs, Unjoinable } from './joining'
export { sized } from './sizing'
