import { isSameId } from '@/common/format/lookupMaps'
import { createCrudHandlers } from '../core/crudHandlers'
import { pagedReply, refusal, success, type Call, type AnyRecord, type Routes, type Site } from '../core/route'
import { getPaymentTemplateLinks, getPlanTemplateLinks, getTemplates } from './samples'

const templateHandlers = createCrudHandlers(getTemplates, {
  name: 'template',
  getComputedFields: ({ customer_id }, { query }) => ({
    customer_id: customer_id ?? Number(query.customer_id),
    editable: undefined,
  }),
})
const planMapHandlers = createCrudHandlers(getPlanTemplateLinks, { name: 'mapping' })

const getSocietyTemplates = (site: Site, societyId: unknown) =>
  getTemplates(site).filter(({ customer_id }) => isSameId(customer_id, societyId))

function listTemplates(call: Call, site: Site) {
  const { data, metadata } = pagedReply(getSocietyTemplates(site, call.query.customer_id), call)
  return { ...success(data), metadata: { count: metadata.count, perPage: metadata.per_page, pageNo: metadata.page_no } }
}

function selectTemplate({ params }: Call, site: Site) {
  const selectedTemplate = getTemplates(site).find(({ id }) => isSameId(id, params.id))
  if (!selectedTemplate) return refusal('There is no such template.')
  for (const template of getTemplates(site))
    if (template.type === selectedTemplate.type) template.is_selected = Number(template === selectedTemplate)
  return success(undefined, 'The template has been selected.')
}

function getSelectedTemplate({ body }: Call, site: Site) {
  const templatesOfType = getTemplates(site).filter(({ type }) => type === body.type)
  const template =
    templatesOfType.find(({ is_selected }) => is_selected) ?? templatesOfType.find(({ is_default }) => is_default)
  return template ? success(template.body) : refusal('No template is selected.')
}

function removeActionMap(site: Site, { action, sub_action }: AnyRecord) {
  const index = getPaymentTemplateLinks(site).findIndex(
    (map) => isSameId(map.action, action) && map.sub_action === sub_action,
  )
  if (index >= 0) getPaymentTemplateLinks(site).splice(index, 1)
}

function listMappedTemplates({ query: { type, action, sub_action } }: Call, site: Site) {
  const maps = getPaymentTemplateLinks(site).filter(
    (map) => (!action || isSameId(map.action, action)) && (!sub_action || map.sub_action === sub_action),
  )
  return success(
    getTemplates(site).filter(
      (template) => template.type === type && maps.some((map) => isSameId(map.template_id, template.id)),
    ),
  )
}

export const templateRoutes: Routes = {
  'GET main/template': planMapHandlers.list(),
  'PUT main/template': planMapHandlers.add,
  'POST main/template': planMapHandlers.update,
  'DELETE main/template': planMapHandlers.remove,

  'GET message/v1/templates': listTemplates,
  'GET message/v1/gettemplatesbytype': ({ query }, site) =>
    success(getSocietyTemplates(site, query.customer_id).filter(({ type }) => type === query.type)),
  'GET message/v1/emailtemplate': ({ query }, site) =>
    success(getSocietyTemplates(site, query.customer_id).filter(({ type }) => type === 'Email')),
  'GET message/v1/getdefaulttemplates': (_, site) => success(getSocietyTemplates(site, 0)),
  'POST message/v1/template': templateHandlers.add,
  'PUT message/v1/template/:id': templateHandlers.update,
  'DELETE message/v1/template/:id': templateHandlers.remove,
  'PUT message/v1/maptemplate/:id': selectTemplate,
  'POST message/v1/getselectedtemplate': getSelectedTemplate,

  'GET message/v1/templateactionmap': (_, site) => success(getPaymentTemplateLinks(site)),
  'GET message/v1/templatebyaction': listMappedTemplates,
  'POST message/v1/templateactionmap': ({ body: { action, sub_action, template_id } }, site) => {
    removeActionMap(site, { action, sub_action })
    getPaymentTemplateLinks(site).push({ action, sub_action, template_id })
    return success(undefined, 'The template has been mapped.')
  },
  'DELETE message/v1/templateactionmap/delete/byparam': ({ body }, site) => {
    removeActionMap(site, body)
    return success(undefined, 'The default template is used again.')
  },
}
