// The catalogue of components: each file in catalogue/ is one. Its first line is "<!-- Module: Name -->".
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { createCrudHandlers } from '../core/collection'
import { findById } from '../core/records'
import { refusal, success, type Routes } from '../core/route'
import { perSite } from '../core/share'

interface Component {
  id: number
  name: string
  module_id: number
  /** The file's name, which its later versions share. */
  code: string
  active: number
  html: string
}

const FOLDER = join(import.meta.dirname, 'catalogue')
const MODULES = ['Billing', 'Community', 'Help Desk', 'Maintenance', 'Meters', 'Stock', 'Visitors']

function fromFile(file: string, at: number): Component {
  const [, module = '', name = '', html = ''] =
    /^<!-- (.+?): (.+) -->\n([^]*)$/.exec(readFileSync(join(FOLDER, file), 'utf8')) ?? []
  if (!MODULES.includes(module))
    throw new Error(`${file} must begin with <!-- Module: Name -->, of ${MODULES.join(', ')}.`)
  return { id: at + 1, name, module_id: MODULES.indexOf(module) + 1, code: file.replace('.html', ''), active: 1, html }
}

export const components = perSite(() => readdirSync(FOLDER).sort().map(fromFile))

const register = createCrudHandlers(components, {
  name: 'component',
  getComputedFields: ({ id, code, active }) => ({ code: code ?? `component-${id}`, active: active ?? 1 }),
})

export const componentRoutes: Routes = {
  'GET main/my/dashboardmodules': ({ user }, site) => {
    const offered = components(site).filter(({ active }) => active)
    const modules = MODULES.map((name, at) => {
      const id = at + 1
      return [id, { id, name, module_components: offered.filter(({ module_id }) => Number(module_id) === id) }]
    })
    const own = site.societies.filter(({ id }) => id === user.societyId).map(({ id, name }) => ({ id, name }))
    return success({
      modules: Object.fromEntries(modules),
      component_society: Object.fromEntries(offered.map(({ id }) => [id, own])),
    })
  },
  'GET main/moduleComponents': register.list(),
  'POST main/moduleComponent': (call, site) => (call.body.id ? register.update : register.add)(call, site),
  'DELETE main/moduleComponent': register.remove,
  'POST main/activeModuleComponent': ({ body }, site) => {
    const chosen = findById(components(site), body.id)
    if (!chosen) return refusal('There is no such component.')
    for (const version of components(site))
      if (version.code === chosen.code) version.active = Number(version === chosen)
    return success(undefined, 'The version is in force.')
  },
}
