/** A minimal IndexedDB for the app's files. This process has none. */
export function createFileStore() {
  const files = new Map<string, unknown>()
  const answer = <Result>(result: Result) => {
    const request = { result, onsuccess: () => {} }
    queueMicrotask(() => request.onsuccess())
    return request
  }
  const transaction = () => {
    const running = { oncomplete: () => {}, objectStore: () => store }
    const change = (work: () => unknown) => {
      work()
      queueMicrotask(() => running.oncomplete())
    }
    const store = {
      transaction: running,
      get: (name: string) => answer(files.get(name)),
      getAll: () => answer([...files.values()]),
      getAllKeys: () => answer([...files.keys()]),
      put: (file: unknown, name: string) => change(() => files.set(name, file)),
      delete: (name: string) => change(() => files.delete(name)),
    }
    return running
  }
  return { open: () => answer({ transaction }) }
}
