import { Running } from './shell/instance'
import { start } from './start'

// The author's last sentences stand in a window until they are saved. A fault in this process must not take them along.
process.on('uncaughtException', fault => console.error('Something failed unseen:', fault))
process.on('unhandledRejection', fault => console.error('Something failed unseen:', fault))

start().catch((reason: Error) => {
  // A second start only calls the first one forward.
  if (reason instanceof Running) process.exit(0)
  console.error('The start stumbled:', reason.stack ?? reason)
  process.exit(1)
})
