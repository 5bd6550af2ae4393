const textOf = (fault: unknown) =>
  (fault instanceof Error ? (fault.stack ?? fault.message) : String(fault)).split('\n').slice(0, 4).join('\n')

/** Runs a function and returns the errors that the app throws meanwhile, and those that it catches and logs. */
export async function errorsOf(run: () => Promise<void>) {
  const thrown: string[] = []
  const contained: string[] = []
  const { error, warn } = console
  const log = (...words: unknown[]) => void contained.push(words.map(textOf).join(' '))
  console.error = log
  console.warn = (...words: unknown[]) => String(words[0]).startsWith('[Vue warn]') && log(...words)
  const note = (fault: unknown) => void thrown.push(textOf(fault))
  process.on('unhandledRejection', note)
  await run().catch(note)
  process.off('unhandledRejection', note)
  Object.assign(console, { error, warn })
  return { thrown, contained }
}
