export { joinPdfs, Unjoinable } from './joining'
