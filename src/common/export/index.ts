export * from './formats'
export { outgoing } from './outgoing'
export * from './plan'
export * from './spec'
