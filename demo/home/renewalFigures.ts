// Data for the home's widgets about compliance items and contracts.
import { success, type Routes } from '../core/route'
import { bySiteId } from '../maintenance/handlers'
import { getSiteUuid } from '../maintenance/sites'

export const renewalFigureRoutes: Routes = {
  'GET ppm/v3/compliancesummary': ({ query }, { graph }) => {
    const compliances = graph
      .findAll('COMPLIANCE', { site_uuid: getSiteUuid(query.society_id) })
      .filter(({ Status }) => !['COMPLETED', 'CANCELLED'].includes(Status))
      .sort((one, other) => String(one['Due Date']).localeCompare(other['Due Date']))
    const score = compliances.filter(({ Status }) => Status !== 'EXPIRED').length
    return success({ summary: { score, total: String(compliances.length) }, compliances })
  },
  'GET ppm/v3/amc/betweendates': ({ query }, { graph }) =>
    success(
      graph
        .findAll('AMC', { ...bySiteId(query), ...(query.category_uuid && { category_uuid: query.category_uuid }) })
        .filter(({ From, To }) => From <= query.to && To >= query.from),
    ),
}
