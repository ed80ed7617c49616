// Serves the sources without a build. The browser shows changes at once, but changes in demo/ need a restart.
import { createServer } from 'vite'
import { getRepoPath } from './paths.ts'
import { PORT, serveDeployments } from './serveDeployments.ts'
import { HOST } from './server.ts'

const vite = await createServer({
  configFile: getRepoPath('vite.config.ts'),
  server: { middlewareMode: true, hmr: { port: PORT + 2, host: HOST } },
})
await serveDeployments((request, response) => {
  request.url = request.url?.replace(/^\/(index\.html)?(?=\?|$)/, '/login.html')
  vite.middlewares(request, response)
})
