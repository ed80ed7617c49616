import { formatDate } from '@/common/format/dates'
import { isSameId } from '@/common/format/lookupMaps'
import { findCurrentRecord } from '@/admin/customers/currentRecord'
import { DataService } from '@/common/http/DataService'
import { isNoError, OutdatedError, type ApiReply } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { parseJsonFields } from '@/common/society/jsonFields'
import type { Flag } from '@/common/society/records'
import { closeDialogs } from '@/common/ui/dialogs/openDialog'
import type { FieldsOf } from '@/common/ui/inputs/fields'
import type { Fact } from '@/common/ui/fact'
import { isDifferentOwner } from '../owner'

export interface Tenant {
  id?: number
  /** Of the tenant's own login. */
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
  /** The society's own fields. They are the tenant's, and never go into the unit's `data`. */
  data?: Record<string, unknown> | string | null
}

/** The service answers a unit without a tenant with an error, or with nothing. */
export async function getFlatTenant(flat_no: string): Promise<{ tenant?: Tenant }> {
  const reply = await DataService.getRequest<ApiReply<Tenant>>('currenttenant', { flat_no })
  const record = isNoError(reply) ? reply.data : undefined
  return record && Object.keys(record).length ? { tenant: parseJsonFields<Tenant>(record, ['data']) } : {}
}

/** The same tenant as the service has it now, for a write that sends the whole record. */
export const loadCurrentTenant = (tenant: Tenant, flat_no: string): Promise<Tenant> =>
  findCurrentRecord(
    tenant,
    getFlatTenant(flat_no).then((found) => found.tenant),
  )

/** For a write that goes by the unit, as a move-out does: whoever has moved in since is not meant. */
export async function abortIfTenantChanged({ id, name }: Tenant, flat_no: string): Promise<void> {
  const { tenant } = await getFlatTenant(flat_no)
  // A name may have been corrected, and a list of tenants may lack their ids.
  if (tenant && (tenant.name ?? '') !== (name ?? '') && !(id && isSameId(tenant.id, id))) abortForNewTenant(tenant)
}

/**
 * For a move-in, which would take the place of a tenant whom somebody else has entered since. After a lost answer it is
 * the same tenant who is there by now, and whose record this answers.
 */
export async function findSameTenantOrAbort(flat_no: string, enteredTenant: Tenant): Promise<Tenant | undefined> {
  const { tenant } = await getFlatTenant(flat_no)
  if (tenant && isDifferentOwner(tenant, enteredTenant)) abortForNewTenant(tenant)
  return tenant
}

function abortForNewTenant({ name = '' }: Tenant): never {
  // What is open over the unit names the tenant before.
  closeDialogs()
  throw new OutdatedError(fill(LANG.TENANT_MOVED_IN, { name }))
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
