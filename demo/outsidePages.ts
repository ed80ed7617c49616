/** Pages that the client leads to but that are not part of it, by the start of their addresses. */
const OUTSIDE = {
  '/user/': 'The resident app',
  '/static/admin/view/asset-ppm/': 'The page of an asset',
  '/dwlvendor': 'The vendor app',
  '/admin/survey': 'The survey app',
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
    `<!doctype html><html lang="en"><title>${name}</title>
    <meta name="viewport" content="width=device-width, initial-scale=1"><link rel="icon" href="/icon.svg">
    <body style="font: 1rem/1.5 system-ui; max-width: 28rem; margin: 4rem auto; padding: 1rem">
    <h1>${name}</h1><p>It lives outside this package; a deployment serves it at this address.</p>
    <p><a href="/admin/#/login">Open the administration app</a></p>
    <p><a href="/login.html" onclick="localStorage.removeItem('loggedinUserIndex')">Sign out</a></p>`
  )
}
