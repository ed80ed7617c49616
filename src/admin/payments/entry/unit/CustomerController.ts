import type { Customer } from '@/admin/books/bill'
import { getFlatTenant, type Tenant } from '@/admin/customers/units/tenant/tenantRecord'
import { getUserDetails } from '@/admin/services/getUserDetails'
import { decoded } from '@/common/format/decoded'
import { DataService } from '@/common/http/DataService'
import { quietly } from '@/common/http/quietly'
import { isNoError, rowsOf } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { isSet, type Flag } from '@/common/society/records'
import type { Unit } from '../paymentEntry'

interface PlanConfig {
  bill_type: number | string
  fetch_tenant?: Flag
}

/** To whom a note is made out: the owner, or the tenant where the unit's plan says so and there is one. */
export class CustomerController extends Controller {
  from?: 'OWNER' | 'TENANT'
  details?: Customer

  async onCustomerDetailSelection(unit: Unit, plan: number): Promise<void> {
    const ask = () => customerOf(unit, plan)
    await this.showRead('customer', ask, (found) => Object.assign(this, found))
  }

  clear(): void {
    this.forget('customer')
    this.from = this.details = undefined
  }
}

async function customerOf(unit: Unit, plan: number) {
  const reply = await quietly(DataService.getRequest('userbilltypeconf', { get_all: 1, user_id: unit.id }))
  const { rows } = rowsOf<PlanConfig>(reply)
  const isTenant = rows.some(({ bill_type, fetch_tenant }) => Number(bill_type) === plan && isSet(fetch_tenant))
  const found = isTenant ? await quietly(getFlatTenant(unit.flat_no!)) : {}
  if (found && !found.tenant) return { from: 'OWNER', details: await quietly(ownerOf(unit)) }
  return { from: 'TENANT', details: found?.tenant && customerFrom(found.tenant) }
}

async function ownerOf({ id }: Unit): Promise<Customer | undefined> {
  const owner = await getUserDetails<Customer>(id)
  if (!isNoError(owner) || !Object.keys(owner).length) return undefined
  const { data, name, address, gstin_no, pan_no } = owner
  return { ...decoded(data), name, address, gstin_no, pan_no }
}

const customerFrom = ({ name, data }: Tenant): Customer => ({ ...decoded(data), name })
