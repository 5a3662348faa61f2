export { desk, doing, type DeskStep } from './desk'
