import { isSameId } from '@/common/format/lookupMaps'
import { encodedPath, withQuery } from '@/common/http/address'
import { loadOrThrow } from '@/common/http/currentVersion'
import { DataService } from '@/common/http/DataService'
import { getRowsOrThrow, meansNoData, type ApiReply } from '@/common/http/reply'
import { getSignedInUser } from '@/common/session/session'
import { settings } from '@/common/settings'
import type { StoredTemplate, Template } from '@/common/templates/template'

/** The template that a bill plan uses for one purpose. The main API stores these records. */
export interface PlanTemplateLink {
  id: number | null
  /** The plan's name. */
  name: string
  /** The purpose, such as "BILL_FORMAT". */
  action: string
  /** The plan's id. */
  sub_action: number | string
  /** The text "null" if the plan has no template. */
  template_id: number | string
  is_working: number
}

/**
 * The template that a bill plan uses for payment documents. The message service stores these records. Compared with
 * `PlanTemplateLink`, the meanings of `action` and `sub_action` are swapped.
 */
export interface PaymentTemplateLink {
  /** The plan's id. */
  action: number | string
  /** The purpose, such as "PAYMENT". */
  sub_action: string
  template_id: number | string
}

type TemplatesReply = ApiReply<StoredTemplate[]>

const { getMSGRequest: get, postMSGRequest: post, putMSGRequest: put, deleteMSGWithBody: remove } = DataService

const getCustomerQuery = () => ({ customer_id: getSignedInUser().societyId })
const getSocietyQuery = () => ({ society_id: getSignedInUser().societyId })

export const TemplateService = {
  // Here, PUT adds a record and POST updates one.
  billTemplates: () => DataService.getRequest<ApiReply<PlanTemplateLink[]>>('template'),
  addTemplateMap: (map: Partial<PlanTemplateLink>) => DataService.putRequest('template', map),
  updateTemplateMap: (map: Partial<PlanTemplateLink>) => DataService.postRequest('template', map),
  deleteTemplateMap: (map: Partial<PlanTemplateLink>) =>
    DataService.deleteMethod(`${settings.SERVER_URL}template`, map),

  notifyTemplates: (params?: { page_no?: number }) =>
    get<TemplatesReply>('v1/templates', { ...getCustomerQuery(), page_no: params?.page_no || 1 }),
  getTemplatesByType: (type: string) => get<TemplatesReply>('v1/gettemplatesbytype', { ...getCustomerQuery(), type }),
  /** With `societyId` 0, returns the shared templates. Otherwise, returns the templates of the user's society. */
  getTemplatesByAction: (type: string, action?: string, societyId?: number) =>
    get<TemplatesReply>('v1/gettemplatesbytype', {
      ...(societyId === 0 ? { customer_id: 0 } : getCustomerQuery()),
      type,
      action: action || undefined,
    }),
  getTemplatesByDefault: () => get<TemplatesReply>('v1/getdefaulttemplates', getCustomerQuery()),
  addTemplate: (template: Template) =>
    post<ApiReply<{ id: number }>>(withQuery('v1/template', getCustomerQuery()), template),
  updateTemplate: (template: StoredTemplate) =>
    put(withQuery(encodedPath`v1/template/${template.id}`, getCustomerQuery()), template),
  mapTemplate: (id: number) => put(withQuery(encodedPath`v1/maptemplate/${id}`, getCustomerQuery()), id),
  deleteTemplate: (id: number) => remove(encodedPath`v1/template/${id}`, id),

  mapTemplateAction: (
    action: PaymentTemplateLink['action'],
    sub_action: string,
    template_id: PaymentTemplateLink['template_id'],
  ) => post('v1/templateactionmap', { action, sub_action, template_id, ...getSocietyQuery() }),
  getTemplateAction: () => get<ApiReply<PaymentTemplateLink[]>>('v1/templateactionmap', getSocietyQuery()),
  getTemplateByAction: (type: string, action?: PaymentTemplateLink['action'], subAction?: string) =>
    get<TemplatesReply>('v1/templatebyaction', {
      ...getSocietyQuery(),
      type,
      action: action || undefined,
      sub_action: subAction || undefined,
    }),
  deleteTemplateActionByParam: (action: PaymentTemplateLink['action'], sub_action: string) =>
    remove('v1/templateactionmap/delete/byparam', { action, sub_action, ...getSocietyQuery() }),
}

export const NO_TEMPLATE = 'null'

export const findPlanTemplateLink = (
  maps: readonly PlanTemplateLink[] = [],
  action: string,
  plan: PlanTemplateLink['sub_action'],
) => maps.find((map) => map.action === action && isSameId(map.sub_action, plan))

/**
 * Saves which template a bill plan uses. If `entry` has no template, the stored `PlanTemplateLink` is deleted.
 * Otherwise, it is updated, or added if the service has none at this moment.
 */
export async function saveOrDeletePlanTemplateLink(entry: Omit<PlanTemplateLink, 'id'>) {
  const reply = await loadOrThrow(TemplateService.billTemplates())
  const storedLinks = meansNoData(reply) ? [] : getRowsOrThrow<PlanTemplateLink>(reply)
  const id = findPlanTemplateLink(storedLinks, entry.action, entry.sub_action)?.id ?? null
  const { addTemplateMap, updateTemplateMap, deleteTemplateMap } = TemplateService
  const hasNoTemplate = !entry.template_id || entry.template_id === NO_TEMPLATE
  const sendChange = hasNoTemplate ? deleteTemplateMap : id ? updateTemplateMap : addTemplateMap
  return sendChange({ ...entry, id })
}
