import { start } from './start'

start().catch((reason: Error) => {
  console.error('The start stumbled:', reason.stack ?? reason)
  process.exitCode = 1
})
