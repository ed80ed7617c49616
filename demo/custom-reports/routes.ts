import { createCrudHandlers } from '../core/crudHandlers'
import { findById } from '../core/records'
import { csvReply, refusal, success, type AnyRecord, type Routes } from '../core/route'
import { nextId } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'

const REPORT_DEFINITIONS = [
  {
    id: 1,
    name: 'Residents',
    fields: 'flat_no name phone_no email tenant',
    sorted: [{ field: 'flat_no', order: 'asc' }],
  },
  { id: 2, name: 'Staff', fields: 'name designation_name phone_no email' },
]

const SOCIETY_PARAMETER = { param_name: '@society_id', data_type: 'Integer' }
const TOWER_PARAMETER = { param_name: '@tower', data_type: 'string' }
const FROM_DATE_PARAMETER = { param_name: '@from_date', data_type: 'Date' }

const storedReports = perSite(() => [
  {
    id: 1,
    report_id: 1,
    name: 'Residents of a tower',
    select_field: ['flat_no', 'name', 'phone_no'],
    parameter: [SOCIETY_PARAMETER, TOWER_PARAMETER, FROM_DATE_PARAMETER],
  },
  {
    id: 2,
    report_id: 2,
    name: 'Staff directory',
    select_field: ['name', 'designation_name'],
    parameter: [SOCIETY_PARAMETER],
  },
])

const reportHandlers = createCrudHandlers(storedReports, { name: 'report', jsonFields: ['select_field', 'parameter'] })

export const customReportRoutes: Routes = {
  'POST main/getreportsforadmin': () =>
    success(
      REPORT_DEFINITIONS.map(({ id, name, fields, sorted }) => ({
        id,
        name,
        select_field: JSON.stringify(fields.split(' ')),
        order_by: sorted ? JSON.stringify(sorted) : null,
      })),
    ),
  'POST main/createcustomreport': ({ body: { name, report_id, select_field } }, site) => {
    const rows = storedReports(site)
    if (rows.some((row) => row.name === name)) return refusal('There is a report of this name.')
    rows.push({ id: nextId(rows), report_id, name, select_field, parameter: [SOCIETY_PARAMETER] })
    return success(undefined, 'The report has been created.')
  },
  'POST main/getCustomForSociety': reportHandlers.list(),
  'POST main/deletcustomereport': reportHandlers.remove,
  'GET main/generatecustomreport': ({ query, user }, site) => {
    const report = findById(storedReports(site), query.id)
    if (!report) return refusal('There is no such report.')
    const tower = query['param[1][value]'] ?? ''
    const people: AnyRecord[] = site.users.filter(
      ({ societyId, flat_no }) =>
        societyId === user.societyId && (report.report_id === 1 ? flat_no?.startsWith(tower) : !flat_no),
    )
    const availableFields = REPORT_DEFINITIONS.flatMap(({ fields }) => fields.split(' '))
    const fields = report.select_field.filter((field) => availableFields.includes(field))
    return csvReply(people.map((person) => Object.fromEntries(fields.map((field) => [field, person[field]]))))
  },
}
