import { isSameId } from '@/common/format/lookupMaps'
import { createCrudHandlers } from '../core/collection'
import { pagedReply, refusal, success, type Call, type AnyRecord, type Routes, type Site } from '../core/route'
import { actionMapsOf, planMapsOf, templatesOf } from './samples'

const templates = createCrudHandlers(templatesOf, {
  name: 'template',
  getComputedFields: ({ customer_id }, { query }) => ({
    customer_id: customer_id ?? Number(query.customer_id),
    editable: undefined,
  }),
})
const planMaps = createCrudHandlers(planMapsOf, { name: 'mapping' })

const ownedBy = (site: Site, society: unknown) =>
  templatesOf(site).filter(({ customer_id }) => isSameId(customer_id, society))

function listed(call: Call, site: Site) {
  const { data, metadata } = pagedReply(ownedBy(site, call.query.customer_id), call)
  return { ...success(data), metadata: { count: metadata.count, perPage: metadata.per_page, pageNo: metadata.page_no } }
}

function select({ params }: Call, site: Site) {
  const chosen = templatesOf(site).find(({ id }) => isSameId(id, params.id))
  if (!chosen) return refusal('There is no such template.')
  for (const one of templatesOf(site)) if (one.type === chosen.type) one.is_selected = Number(one === chosen)
  return success(undefined, 'The template has been selected.')
}

function selected({ body }: Call, site: Site) {
  const ofType = templatesOf(site).filter(({ type }) => type === body.type)
  const template = ofType.find(({ is_selected }) => is_selected) ?? ofType.find(({ is_default }) => is_default)
  return template ? success(template.body) : refusal('No template is selected.')
}

function unmap(site: Site, { action, sub_action }: AnyRecord) {
  const at = actionMapsOf(site).findIndex((map) => isSameId(map.action, action) && map.sub_action === sub_action)
  if (at >= 0) actionMapsOf(site).splice(at, 1)
}

function mapped({ query: { type, action, sub_action } }: Call, site: Site) {
  const maps = actionMapsOf(site).filter(
    (map) => (!action || isSameId(map.action, action)) && (!sub_action || map.sub_action === sub_action),
  )
  return success(
    templatesOf(site).filter((one) => one.type === type && maps.some((map) => isSameId(map.template_id, one.id))),
  )
}

export const templateRoutes: Routes = {
  'GET main/template': planMaps.list(),
  'PUT main/template': planMaps.add,
  'POST main/template': planMaps.update,
  'DELETE main/template': planMaps.remove,

  'GET message/v1/templates': listed,
  'GET message/v1/gettemplatesbytype': ({ query }, site) =>
    success(ownedBy(site, query.customer_id).filter(({ type }) => type === query.type)),
  'GET message/v1/emailtemplate': ({ query }, site) =>
    success(ownedBy(site, query.customer_id).filter(({ type }) => type === 'Email')),
  'GET message/v1/getdefaulttemplates': (_, site) => success(ownedBy(site, 0)),
  'POST message/v1/template': templates.add,
  'PUT message/v1/template/:id': templates.update,
  'DELETE message/v1/template/:id': templates.remove,
  'PUT message/v1/maptemplate/:id': select,
  'POST message/v1/getselectedtemplate': selected,

  'GET message/v1/templateactionmap': (_, site) => success(actionMapsOf(site)),
  'GET message/v1/templatebyaction': mapped,
  'POST message/v1/templateactionmap': ({ body: { action, sub_action, template_id } }, site) => {
    unmap(site, { action, sub_action })
    actionMapsOf(site).push({ action, sub_action, template_id })
    return success(undefined, 'The template has been mapped.')
  },
  'DELETE message/v1/templateactionmap/delete/byparam': ({ body }, site) => {
    unmap(site, body)
    return success(undefined, 'The default template is used again.')
  },
}
