import dgram from 'node:dgram'
import dns from 'node:dns'
import { EventEmitter } from 'node:events'
import net from 'node:net'
import { compileFunction } from 'node:vm'
import type { Plain } from '../common/port'

/** A worker process as its own script sees it, once everything else is closed. */
export interface Inside {
  post(message: Plain): void
  onMessage(fn: (message: Plain) => void): void
  /** Hears every error that nobody caught. The process goes on. */
  onFault(fn: (fault: unknown) => void): void
  /** Compiles a file of the owner's as the body of a function. Faults name it by `address`. */
  compile(source: string, address: string, parameters: string[]): Function
}

const OUTWARD = ['process', 'fetch', 'WebSocket', 'EventSource', 'navigator']

/**
 * Closes a worker process around the code it is going to run. Node keeps such a process from files, other processes,
 * threads and native code, but not from the network: that is closed here. Call it first, before a line of the owner's
 * runs. It is a fence against carelessness and plain misuse and no wall.
 */
export function closeFence(): Inside {
  const own = process
  // The owner's code shares this runtime. Whatever it lays into prototypes that it can reach would be called on the
  // process, too, and be handed it: so the process inherits from none of them.
  Object.setPrototypeOf(own, Object.create(null, Object.getOwnPropertyDescriptors(EventEmitter.prototype)))
  own.on('disconnect', () => own.exit())
  // What Node lays on its own objects, and looks for in messages, is met by whatever stands in their prototypes. One that
  // listened there would be handed this process's channel, and by it every socket that lies in a folder.
  for (const name of Object.getOwnPropertyNames(Object.prototype)) Object.defineProperty(Object.prototype, name, { configurable: false })
  Object.preventExtensions(Object.prototype)
  const channel = Object.getOwnPropertySymbols(own).map(key => (own as any)[key]).find(value => typeof value?.readStart === 'function')
  if (!channel) throw new Error('this process has no channel that could be closed to others')
  own.removeAllListeners('internalMessage')
  for (const name of OUTWARD) delete (globalThis as Record<string, unknown>)[name]

  const refuse = () => { throw new Error('a worker process has no network of its own') }
  const close = (holder: object, ...names: string[]) => { for (const name of names) Object.defineProperty(holder, name, { value: refuse }) }
  // All of Node's clients and servers go through these.
  close(net.Socket.prototype, 'connect')
  close(net.Server.prototype, 'listen')
  close(dgram.Socket.prototype, 'bind', 'connect', 'send')
  close(Object.getPrototypeOf(channel), 'bind', 'connect', 'listen', 'open')
  for (let at = Object.getPrototypeOf(channel); at !== Object.prototype; at = Object.getPrototypeOf(at)) Object.freeze(at)
  close(dns, 'lookup')
  close(dns.Resolver.prototype, 'resolve')

  return {
    post: message => { own.send!(message as object) },
    onMessage: fn => { own.on('message', message => { fn(message as Plain) }) },
    onFault: fn => { for (const event of ['uncaughtException', 'unhandledRejection']) own.on(event, fault => { fn(fault) }) },
    // Without a callback for it, `import()` fails in the compiled code, and so it must stay.
    compile: (source, address, parameters) => compileFunction(source, parameters, { filename: address }),
  }
}
