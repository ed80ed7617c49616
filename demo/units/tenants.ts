import { findUnit } from '../books/plans'
import { refusal, acceptSheetImport, success, type AnyRecord, type Routes } from '../core/route'
import { dayFromToday, nextId } from '../core/sampleHelpers'
import { perSite, lakeviewOnly } from '../core/perSite'
import { getFileUrl, getSamplePhotoUrl, storeFile } from '../files/routes'
import { getUnitDetails, tenants } from './register'

const tenantDocuments = perSite((site) =>
  [...tenants(site).values()].map(({ id, flat_no }): AnyRecord => {
    return { id, unit_no: flat_no, name: 'Rent agreement.jpg', url: getSamplePhotoUrl('Rent agreement') }
  }),
)

const formerTenants = lakeviewOnly((): AnyRecord[] => [
  {
    flat_no: 'A-102',
    name: 'Imran Shaikh',
    move_in: dayFromToday(-700),
    move_out: dayFromToday(-340),
    remarks: 'The agreement ended.',
  },
  { flat_no: 'B-201', name: 'Leela Thomas', phone_no: '9700000902', move_in: null, move_out: dayFromToday(-45) },
])

export const tenantRoutes: Routes = {
  'GET main/unitstenant': ({ query }, site) => {
    const allTenants = [...tenants(site).values(), ...(query.history ? formerTenants(site) : [])]
    return success(allTenants.filter(({ flat_no }) => flat_no.startsWith(query.flat_no ?? '')))
  },
  'GET main/tenanthistory': ({ query }, site) =>
    success([...tenants(site).values(), ...formerTenants(site)].filter(({ flat_no }) => flat_no === query.flat_no)),
  'POST main/importTenant': acceptSheetImport(),
  'GET main/currenttenant': ({ query }, site) => {
    const unit = findUnit(site, query.flat_no)
    const tenant = unit?.tenant && tenants(site).get(unit.id)
    return tenant ? success(tenant) : refusal('This unit has no tenant.')
  },
  'POST main/updatetenant': ({ body }, site) => {
    const unit = findUnit(site, body.flat_no)
    if (!unit) return refusal('There is no such unit.')
    if (!body.tenant) return refusal('The details of the tenant are missing.')
    // Creates the sample documents before the tenant is added. Otherwise the new tenant would get a sample document
    // too.
    tenantDocuments(site)
    const id = nextId([...tenants(site).values()] as { id: number }[])
    tenants(site).set(unit.id, { id, user_id: 5000 + id, ...body, data: JSON.stringify(body.data ?? {}) })
    Object.assign(unit, { tenant: true, is_vacant: false, alt_name: body.name })
    Object.assign(getUnitDetails(site, unit), { alt_phone_no: body.phone_no, alt_email: body.email })
    return success(undefined, 'The tenant has been saved.')
  },
  'POST main/moveouttenant': ({ body }, site) => {
    const unit = findUnit(site, body.flat_no)
    if (!unit || !tenants(site).has(unit.id)) return refusal('This unit has no tenant.')
    formerTenants(site).push({ ...tenants(site).get(unit.id), ...body })
    tenants(site).delete(unit.id)
    Object.assign(unit, { tenant: false, alt_name: undefined })
    Object.assign(getUnitDetails(site, unit), { alt_phone_no: null, alt_email: null })
    return success(undefined, 'The tenant has moved out.')
  },

  'GET document/tenantdocumentbyunit/:society': ({ query }, site) =>
    success(tenantDocuments(site).filter(({ unit_no }) => unit_no === query.unit_no)),
  'GET document/unitDocument/:society/:unit': ({ params }, site) => [
    { name: 'Possession letter.jpg', url: getSamplePhotoUrl('Possession letter'), created_at: dayFromToday(-400) },
    ...tenantDocuments(site).filter(({ unit_no }) => unit_no === params.unit),
  ],
  'POST document/aws': async ({ body: { file, name, unit_no } }, site) => {
    if (!file) return refusal('The file is missing.')
    const url = getFileUrl(await storeFile(site, file))
    tenantDocuments(site).push({ id: 1000 + tenantDocuments(site).length, unit_no, name, url })
    return success({ name, url }, 'The document has been uploaded.')
  },
}
