import type { Customer } from '@/admin/books/bill'
import { getFlatTenant, type Tenant } from '@/admin/customers/units/tenant/tenantRecord'
import { getUserDetails } from '@/admin/services/getUserDetails'
import { parseJsonObject } from '@/common/format/parseJson'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { hasNoError, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { isFlagSet, type Flag } from '@/common/society/records'
import type { Unit } from '../paymentEntry'

interface PlanConfig {
  bill_type: number | string
  fetch_tenant?: Flag
}

/** The customer of a debit or credit note: the owner, or the tenant if the unit has one and the plan is for tenants. */
export class CustomerController extends Controller {
  customerType?: 'OWNER' | 'TENANT'
  details?: Customer

  async onCustomerDetailSelection(unit: Unit, plan: number): Promise<void> {
    const sendRequest = () => loadOwnerOrTenant(unit, plan)
    await this.loadAndShow('customer', sendRequest, (found) => Object.assign(this, found))
  }

  clear(): void {
    this.cancelReadsAndTimers('customer')
    this.customerType = this.details = undefined
  }
}

async function loadOwnerOrTenant(unit: Unit, plan: number) {
  const reply = await ignoreFailure(DataService.getRequest('userbilltypeconf', { get_all: 1, user_id: unit.id }))
  const { rows } = parseListReply<PlanConfig>(reply)
  const isPlanForTenants = rows.some(
    ({ bill_type, fetch_tenant }) => Number(bill_type) === plan && isFlagSet(fetch_tenant),
  )
  const tenantReply = isPlanForTenants ? await ignoreFailure(getFlatTenant(unit.flat_no!)) : {}
  if (tenantReply && !tenantReply.tenant)
    return { customerType: 'OWNER', details: await ignoreFailure(loadOwner(unit)) }
  return { customerType: 'TENANT', details: tenantReply?.tenant && toCustomer(tenantReply.tenant) }
}

async function loadOwner({ id }: Unit): Promise<Customer | undefined> {
  const owner = await getUserDetails<Customer>(id)
  if (!hasNoError(owner) || !Object.keys(owner).length) return undefined
  const { data, name, address, gstin_no, pan_no } = owner
  return { ...parseJsonObject(data), name, address, gstin_no, pan_no }
}

const toCustomer = ({ name, data }: Tenant): Customer => ({ ...parseJsonObject(data), name })
