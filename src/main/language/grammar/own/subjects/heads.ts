import { among } from '../sentence'

/** What a clause with its verb at the end begins with, pronouns and question words among them. */
export const HEAD = among(`
  dass daß weil wenn ob als obwohl falls bevor nachdem ehe sobald solange sodass damit während bis seit seitdem da was wo wie warum
  wann woher wohin wen wem den dem die das deren dessen denen wofür worauf womit wovon woran worüber`)
/** Of these the conjunctions. */
export const CONJUNCTION = among('dass daß weil wenn ob als obwohl falls bevor nachdem sobald solange sodass damit')
