import { findById } from '../core/records'
import { publicHandler, textReply, refusal, success, type Routes } from '../core/route'
import { getPlanTemplateLinks, getTemplates } from '../templates/samples'

export const billFormatRoutes: Routes = {
  'GET main/billformat': publicHandler(({ query }, site) => {
    const planMap = getPlanTemplateLinks(site).find(
      ({ action, sub_action }) => action === 'BILL_FORMAT' && String(sub_action) === query.bill_type,
    )
    const body = findById(getTemplates(site), planMap?.template_id)?.body
    return body ? textReply(body) : refusal('No bill format is mapped.')
  }),
  'GET main/gettemplate': (_, site) =>
    success({ template: getTemplates(site).find(({ type, is_default }) => type === 'View' && is_default)?.body }),
  'POST main/complaintsByIds': ({ body }, { helpDesk }) =>
    success(helpDesk.complaints.filter(({ id }) => [body.comp_ids].flat().map(Number).includes(id))),
}
