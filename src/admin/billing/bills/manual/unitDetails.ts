// To whom a typed bill is made out.
import type { Bill, Customer } from '@/admin/books/bill'
import { loadUnitSales, type UnitSale } from '@/admin/books/unitSales'
import type { Tenant } from '@/admin/customers/units/tenant/tenantRecord'
import { getYMD } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
import { parseJsonObject } from '@/common/format/decoded'
import { removeEmptyFields } from '@/common/format/lookupMaps'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/quietly'
import { parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { Fields } from '@/common/ui/inputs/fields'

export interface UnitDetails {
  unit_name?: string
  unit_address_line1?: string
  unit_address_line2?: string
  gstin?: string
  pan_no?: string
  /** By charge id: the name under which this bill shows the charge. */
  chNameMAP?: Record<string, string>
  /** The other printed fields, and whatever else is stored of the customer. */
  [other: string]: unknown
}

/** The fields that manual bills and mini bills share. */
export const ADDRESS_FIELDS = {
  unit_address_line1: { type: 'text', label: `${LANG.ADDRESS_LINE} 1` },
  unit_address_line2: { type: 'text', label: `${LANG.ADDRESS_LINE} 2` },
  gstin: { type: 'text', label: LANG.GSTIN_NO },
  pan_no: { type: 'text', label: LANG.PAN_NO },
} satisfies Fields

export const DETAIL_FIELDS: Fields = {
  unit_name: { type: 'text', label: LANG.CUSTOMER_NAME },
  ...ADDRESS_FIELDS,
  place_of_supply: { type: 'text', label: LANG.PLACE_OF_SUPPLY },
  state_code: { type: 'text', label: LANG.STATE_CODE },
  location: { type: 'text', label: LANG.LOCATION },
  pin: { type: 'text', label: LANG.PIN },
}

/** What the service calls them in a bill's customer. */
const CUSTOMER_KEYS = {
  unit_name: 'name',
  unit_address_line1: 'address',
  gstin: 'gstin_no',
  pan_no: 'pan_no',
  place_of_supply: 'pos',
  pin: 'pin',
  location: 'location',
  state_code: 'state_code',
}

function renamed(stored: unknown, names: Record<string, string>): UnitDetails {
  const newNames = new Map(Object.entries(names))
  return Object.fromEntries(
    Object.entries(parseJsonObject(stored) ?? {}).map(([key, value]) => [newNames.get(key) ?? key, value]),
  )
}

/** Both lines of the address are one there. Undefined when nothing is filled in. */
export function customerOf(details: UnitDetails): Customer | undefined {
  const address = [details.unit_address_line1, details.unit_address_line2?.trim()].filter(Boolean).join(', ')
  const printed: UnitDetails = { ...details, unit_address_line1: address }
  const customer = removeEmptyFields(
    Object.fromEntries(Object.entries(CUSTOMER_KEYS).map(([key, name]) => [name, printed[key]])),
  )
  return Object.keys(customer).length ? customer : undefined
}

/** A stored bill's customer, under the names that the form has. The address stands in one line. */
export const printedDetails = (customer: Customer = {}): UnitDetails =>
  removeEmptyFields(Object.fromEntries(Object.entries(CUSTOMER_KEYS).map(([key, name]) => [key, customer[name]])))

export const getUserData = (userId: number) =>
  DataService.getRequest<unknown>(DataService.addSociety(encodedPath`getuserdata/${userId}`))

export function addressDetails({ address, gstin_no, pan_no }: Customer = {}): UnitDetails {
  const [unit_address_line1, ...rest] = (address ?? '').split(',')
  return removeEmptyFields({ unit_address_line1, unit_address_line2: rest.join(','), gstin: gstin_no, pan_no })
}

export const ownerDetails = (owner?: Customer): UnitDetails => ({
  ...addressDetails(owner),
  ...renamed(owner?.data, { pos: 'place_of_supply' }),
})

export const tenantDetails = ({ name, data }: Tenant): UnitDetails => ({
  unit_address_line2: '',
  unit_name: name,
  ...renamed(data, { pos: 'place_of_supply', address: 'unit_address_line1', gstin_no: 'gstin' }),
})

/** Who has owned and rented the unit, for `customerNow`. */
export const historyOf = (flat_no: string) =>
  Promise.all([loadUnitSales(flat_no), ignoreFailure(DataService.getRequest('tenanthistory', { flat_no }))])

/** The customer of a stored bill or, if they have sold the unit or moved out since, its present owner. */
export async function customerNow(
  { user_id, bill_date }: Bill,
  printed: UnitDetails,
  [sales, tenancies]: Awaited<ReturnType<typeof historyOf>>,
): Promise<UnitDetails> {
  const { unit_name: name, chNameMAP } = printed
  const isSeller = (sale: UnitSale) => (name ? sale.name === name : getYMD(sale.transfer_date) > getYMD(bill_date))
  const lived = parseListReply<Tenant>(tenancies).rows.filter((tenant) => name && tenant.name === name)
  const hasMovedOut = lived.length && lived.every(({ move_out }) => move_out && getYMD(move_out) <= today())
  if (!hasMovedOut && !sales.some(isSeller)) return printed
  return { ...ownerDetails(parseListReply<Customer>(await ignoreFailure(getUserData(user_id))).rows[0]), chNameMAP }
}

/** A state's code from 01 to 38, a PAN, and three more characters of which the middle one is a Z. */
export const validateGST = (gstin?: string) =>
  /^(0[1-9]|[12]\d|3[0-8])[a-z]{5}\d{4}[a-z][a-z\d]z[a-z\d]/i.test(gstin ?? '')

/** Only a warning: a bill may be sent with any GSTIN. */
export const gstinWarning = ({ gstin }: UnitDetails) =>
  gstin && !validateGST(gstin) ? LANG.GSTIN_LOOKS_WRONG : undefined
