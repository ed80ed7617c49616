import { formatDate } from '@/common/format/dates'
import { isSameId } from '@/common/format/lookupMaps'
import { findCurrentRecord } from '@/admin/customers/findCurrentRecord'
import { DataService } from '@/common/http/DataService'
import { hasNoError, OutdatedError, type ApiReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { parseJsonFields } from '@/common/society/jsonFields'
import type { Flag } from '@/common/society/records'
import { closeDialogs } from '@/common/ui/dialogs/openDialog'
import type { FieldsOf } from '@/common/ui/inputs/fields'
import type { Fact } from '@/common/ui/fact'
import { isDifferentPerson } from '../ownerChecks'

export interface Tenant {
  id?: number
  /** The id of the tenant's own login. */
  user_id?: number
  flat_no?: string
  name?: string
  phone_no?: number | string | null
  email?: string | null
  adhar_card?: string | null
  remarks?: string | null
  agreement_start?: string | null
  agreement_end?: string | null
  move_in?: string | null
  move_out?: string | null
  tenant?: 0 | 1
  is_vacant?: Flag
  /**
   * The society's custom fields for tenants. The `data` of a unit is something else and never contains these fields.
   */
  data?: Record<string, unknown> | string | null
}

/** Returns an empty object if the unit has no tenant. The service then sends an error or nothing. */
export async function getFlatTenant(flat_no: string): Promise<{ tenant?: Tenant }> {
  const reply = await DataService.getRequest<ApiReply<Tenant>>('currenttenant', { flat_no })
  const record = hasNoError(reply) ? reply.data : undefined
  return record && Object.keys(record).length ? { tenant: parseJsonFields<Tenant>(record, ['data']) } : {}
}

/** Loads the latest version of a tenant, for a request that sends the whole record. */
export const loadCurrentTenant = (tenant: Tenant, flat_no: string): Promise<Tenant> =>
  findCurrentRecord(
    tenant,
    getFlatTenant(flat_no).then((reply) => reply.tenant),
  )

/**
 * Throws if another tenant lives in the unit now. Call it before a request that names only the unit, such as a
 * move-out, because the request would otherwise affect the new tenant.
 */
export async function abortIfTenantChanged({ id, name }: Tenant, flat_no: string): Promise<void> {
  const { tenant } = await getFlatTenant(flat_no)
  // Some lists contain tenants without an id, so the names are compared too. If the ids are equal, only the tenant's
  // name was corrected.
  if (tenant && (tenant.name ?? '') !== (name ?? '') && !(id && isSameId(tenant.id, id)))
    abortForDifferentTenant(tenant)
}

/**
 * Throws if the unit already has a different tenant, because a save would replace that tenant. If the entered tenant is
 * already stored, returns the stored record. An earlier save may have stored it although its response was lost.
 */
export async function loadTenantOrAbortIfDifferent(
  flat_no: string,
  enteredTenant: Tenant,
): Promise<Tenant | undefined> {
  const { tenant } = await getFlatTenant(flat_no)
  if (tenant && isDifferentPerson(tenant, enteredTenant)) abortForDifferentTenant(tenant)
  return tenant
}

function abortForDifferentTenant({ name = '' }: Tenant): never {
  // Closes the open dialogs, because they still show the former tenant.
  closeDialogs()
  throw new OutdatedError(insertValues(LANG.TENANT_MOVED_IN, { name }))
}

export const TENANT_FIELDS: FieldsOf<Tenant> = {
  name: { type: 'text', label: LANG.TENANT_NAME, required: true },
  phone_no: { type: 'phone', label: LANG.TENANT_PHONE },
  email: { type: 'email', label: LANG.TENANT_EMAIL },
  adhar_card: { type: 'text', label: LANG.AADHAAR_NO },
  agreement_start: { type: 'date', label: LANG.AGREEMENT_START_DATE },
  agreement_end: { type: 'date', label: LANG.AGREEMENT_END_DATE },
  move_in: { type: 'date', label: LANG.MOVE_IN_DATE },
  move_out: { type: 'date', label: LANG.MOVE_OUT_DATE },
  remarks: { type: 'lines', label: LANG.REMARKS },
}

export const getTenantFacts = (tenant: Tenant): Fact[] =>
  Object.entries(TENANT_FIELDS).map(([name, { type, label }]) => {
    const value: string | undefined = Reflect.get(tenant, name)
    return [label, type === 'date' ? formatDate(value) : value]
  })
