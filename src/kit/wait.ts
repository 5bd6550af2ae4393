export const wait = (ms: number) => new Promise<undefined>((done) => setTimeout(done, ms))
