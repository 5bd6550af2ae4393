type Handler = (...payload: never[]) => void

/**
 * Publishes events by name. Handlers run in the order of registration; handlers added during an event do not receive
 * it. Handlers of "*" receive every event, with its name first.
 */
export interface Emitter {
  /** Returns a function that unsubscribes. */
  on: (name: string, handler: Handler) => () => void
  /** Removes one registration of the handler; without a handler, all handlers of that event. */
  off: (name: string, handler?: Handler) => void
  emit: (name: string, ...payload: unknown[]) => void
}

export function createEmitter(): Emitter {
  const handlers = new Map<string, Handler[]>()

  const off: Emitter['off'] = (name, handler) => {
    const list = handler && handlers.get(name)
    if (!list) return void handlers.delete(name)
    const at = list.indexOf(handler)
    if (at >= 0) handlers.set(name, [...list.slice(0, at), ...list.slice(at + 1)])
  }

  return {
    on(name, handler) {
      handlers.set(name, [...(handlers.get(name) ?? []), handler])
      return () => off(name, handler)
    },
    off,
    emit(name, ...payload) {
      const called: [Handler, unknown[]][] = [
        ...(handlers.get(name) ?? []).map((handler): [Handler, unknown[]] => [handler, payload]),
        ...(handlers.get('*') ?? []).map((handler): [Handler, unknown[]] => [handler, [name, ...payload]]),
      ]
      for (const [handler, values] of called) {
        try {
          ;(handler as (...values: unknown[]) => void)(...values)
        } catch (error) {
          console.error(error)
        }
      }
    },
  }
}
