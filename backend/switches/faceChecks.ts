import { switches } from './page'

/** How a played check of a face has ended. */
switches.post('/faceChecks', async (c) => {
  const { certifyId, retCode } = await c.req.json<{ certifyId: string; retCode: number }>()
  c.var.world.faceChecks.end(certifyId, retCode)
  return c.json({})
})
