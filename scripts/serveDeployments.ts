import { DEMO_OTP, DEMO_PASSWORD, DEMO_ROLES } from '@demo/accounts/people'
import { createDemoSite } from '@demo/createDemoSite'
import { SETTINGS_FILES } from './paths.ts'
import { startServer, type PageHandler } from './server.ts'

export const PORT = Number(process.env.PORT || 8080)

/** Serves the technician and the web deployment on two ports, with the same demo site, and prints how to use them. */
export async function serveDeployments(servePage: PageHandler): Promise<void> {
  const demo = createDemoSite()
  try {
    await startServer({ demo, servePage, port: PORT, settingsFile: process.env.SETTINGS || SETTINGS_FILES.technician })
    await startServer({ demo, servePage, port: PORT + 1, settingsFile: process.env.WEB_SETTINGS || SETTINGS_FILES.web })
  } catch (error) {
    console.error(`${(error as Error).message}\nPORT chooses another pair of ports.`)
    process.exit(1)
  }
  console.log(`
  Technician build  http://localhost:${PORT}/login.html
  Web build         http://localhost:${PORT + 1}/login.html

  Demo accounts, all with the password "${DEMO_PASSWORD}" (every OTP is ${DEMO_OTP}):
${DEMO_ROLES.map((role) => `    ${role}@demo.example`).join('\n')}
    several@demo.example (holds accounts at two sites)
    accountant@demo.example (bills, payments and the books only)
    oakwood@demo.example (an administrator of a site with one bill plan)

  For real services, copy src/public/settings.js, put in their addresses and start with
  SETTINGS=path/to/copy.js (first port) or WEB_SETTINGS=path/to/copy.js (second port).
`)
}
