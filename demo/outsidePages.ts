import { standIn } from './core/html'

/** Pages that the client leads to but that are not part of it, by the start of their addresses. */
const OUTSIDE = {
  '/user/': 'The resident app',
  '/static/admin/view/asset-ppm/': 'The page of an asset',
  '/dwlvendor': 'The vendor app',
  '/admin/survey': 'The survey app',
  '/registration/': 'The registration app',
  '/outside/visitors/': "The gate's app",
  '/outside/documents/': 'The document repository',
  '/outside/': 'This page',
}

/** Signing in sends a master to a page of the deployment's own. The package has the same dashboard. */
const TO_MASTER_DASHBOARD = `<!doctype html><link rel="icon" href="/icon.svg"><script>location.replace('/admin/#/master')</script>`

/** A stand-in for such a page, from which a visitor of the demo finds the way back. */
export function outsidePage(path: string): string | undefined {
  if (path.startsWith('/admin-dsb')) return TO_MASTER_DASHBOARD
  const [, name] = Object.entries(OUTSIDE).find(([start]) => path.startsWith(start)) ?? []
  return (
    name &&
    standIn(
      name,
      `<p>It lives outside this package; a deployment serves it at this address.</p>
    <p><a href="/admin/#/login">Open the administration app</a></p>
    <p><a href="/login.html" onclick="localStorage.removeItem('loggedinUserIndex')">Sign out</a></p>`,
    )
  )
}
