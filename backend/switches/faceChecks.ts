import { switches } from './page'

/** Receives the result of a simulated face check. */
switches.post('/faceChecks', async (c) => {
  const { certifyId, retCode } = await c.req.json<{ certifyId: string; retCode: number }>()
  c.var.world.faceChecks.end(certifyId, retCode)
  return c.json({})
})
