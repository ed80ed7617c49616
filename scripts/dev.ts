// Serves the sources as they are; the browser follows every change. The demo site changes with a restart.
import { createServer } from 'vite'
import { inRepo } from './paths.ts'
import { PORT, serveDeployments } from './serveDeployments.ts'
import { HOST } from './server.ts'

const vite = await createServer({
  configFile: inRepo('vite.config.ts'),
  server: { middlewareMode: true, hmr: { port: PORT + 2, host: HOST } },
})
await serveDeployments((request, response) => {
  request.url = request.url?.replace(/^\/(index\.html)?(?=\?|$)/, '/login.html')
  vite.middlewares(request, response)
})
