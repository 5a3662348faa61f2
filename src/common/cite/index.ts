export * from './sources'
export * from './styles'
