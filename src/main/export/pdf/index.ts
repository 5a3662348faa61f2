export { joinPdfs } from './joining'
export { readPdf } from './reading'
