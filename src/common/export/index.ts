export { outgoing } from './outgoing'
export * from './plan'
