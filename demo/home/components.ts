// The dashboard components. Each file in catalogue/ is one, and begins with "<!-- Module: Name -->".
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { createCrudHandlers } from '../core/crudHandlers'
import { findById } from '../core/records'
import { refusal, success, type Routes } from '../core/route'
import { perSite } from '../core/perSite'

interface Component {
  id: number
  name: string
  module_id: number
  /** The file's name. All versions of a component have the same code. */
  code: string
  active: number
  html: string
}

const FOLDER = join(import.meta.dirname, 'catalogue')
const MODULES = ['Billing', 'Community', 'Help Desk', 'Maintenance', 'Meters', 'Stock', 'Visitors']

function readComponent(file: string, index: number): Component {
  const [, module = '', name = '', html = ''] =
    /^<!-- (.+?): (.+) -->\n([^]*)$/.exec(readFileSync(join(FOLDER, file), 'utf8')) ?? []
  if (!MODULES.includes(module))
    throw new Error(`${file} must begin with <!-- Module: Name -->, of ${MODULES.join(', ')}.`)
  return {
    id: index + 1,
    name,
    module_id: MODULES.indexOf(module) + 1,
    code: file.replace('.html', ''),
    active: 1,
    html,
  }
}

export const components = perSite(() => readdirSync(FOLDER).sort().map(readComponent))

const componentHandlers = createCrudHandlers(components, {
  name: 'component',
  getComputedFields: ({ id, code, active }) => ({ code: code ?? `component-${id}`, active: active ?? 1 }),
})

export const componentRoutes: Routes = {
  'GET main/my/dashboardmodules': ({ user }, site) => {
    const activeComponents = components(site).filter(({ active }) => active)
    const modules = MODULES.map((name, index) => {
      const id = index + 1
      return [id, { id, name, module_components: activeComponents.filter(({ module_id }) => Number(module_id) === id) }]
    })
    const ownSocieties = site.societies.filter(({ id }) => id === user.societyId).map(({ id, name }) => ({ id, name }))
    return success({
      modules: Object.fromEntries(modules),
      component_society: Object.fromEntries(activeComponents.map(({ id }) => [id, ownSocieties])),
    })
  },
  'GET main/moduleComponents': componentHandlers.list(),
  'POST main/moduleComponent': (call, site) =>
    (call.body.id ? componentHandlers.update : componentHandlers.add)(call, site),
  'DELETE main/moduleComponent': componentHandlers.remove,
  'POST main/activeModuleComponent': ({ body }, site) => {
    const chosenVersion = findById(components(site), body.id)
    if (!chosenVersion) return refusal('There is no such component.')
    for (const version of components(site))
      if (version.code === chosenVersion.code) version.active = Number(version === chosenVersion)
    return success(undefined, 'The version is in force.')
  },
}
