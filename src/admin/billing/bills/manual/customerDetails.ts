// The customer of a manual bill, or of a mini bill, which is a bill without a plan and a cycle.
import type { Bill, Customer } from '@/admin/books/bill'
import { loadUnitSales, type UnitSale } from '@/admin/books/unitSales'
import type { Tenant } from '@/admin/customers/units/tenant/tenantRecord'
import { getYMD } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
import { parseJsonObject } from '@/common/format/parseJson'
import { removeEmptyFields } from '@/common/format/lookupMaps'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { Fields } from '@/common/ui/inputs/fields'

export interface CustomerDetails {
  unit_name?: string
  unit_address_line1?: string
  unit_address_line2?: string
  gstin?: string
  pan_no?: string
  /** The names that this bill shows for its charges, by charge id. */
  chNameMAP?: Record<string, string>
  /** The other printed fields, and any other stored data of the customer. */
  [other: string]: unknown
}

/** The fields that manual bills and mini bills share. */
export const ADDRESS_AND_TAX_FIELDS = {
  unit_address_line1: { type: 'text', label: `${LANG.ADDRESS_LINE} 1` },
  unit_address_line2: { type: 'text', label: `${LANG.ADDRESS_LINE} 2` },
  gstin: { type: 'text', label: LANG.GSTIN_NO },
  pan_no: { type: 'text', label: LANG.PAN_NO },
} satisfies Fields

export const CUSTOMER_FIELDS: Fields = {
  unit_name: { type: 'text', label: LANG.CUSTOMER_NAME },
  ...ADDRESS_AND_TAX_FIELDS,
  place_of_supply: { type: 'text', label: LANG.PLACE_OF_SUPPLY },
  state_code: { type: 'text', label: LANG.STATE_CODE },
  location: { type: 'text', label: LANG.LOCATION },
  pin: { type: 'text', label: LANG.PIN },
}

/** For each of these fields, the name that it has in a bill's customer record. */
const CUSTOMER_KEYS_BY_FIELD = {
  unit_name: 'name',
  unit_address_line1: 'address',
  gstin: 'gstin_no',
  pan_no: 'pan_no',
  place_of_supply: 'pos',
  pin: 'pin',
  location: 'location',
  state_code: 'state_code',
}

function renameKeys(storedDetails: unknown, keyMap: Record<string, string>): CustomerDetails {
  const newKeys = new Map(Object.entries(keyMap))
  return Object.fromEntries(
    Object.entries(parseJsonObject(storedDetails) ?? {}).map(([key, value]) => [newKeys.get(key) ?? key, value]),
  )
}

/** Creates a bill's customer record, which has one address line. Returns undefined if nothing is filled in. */
export function toCustomer(details: CustomerDetails): Customer | undefined {
  const address = [details.unit_address_line1, details.unit_address_line2?.trim()].filter(Boolean).join(', ')
  const joinedDetails: CustomerDetails = { ...details, unit_address_line1: address }
  const customer = removeEmptyFields(
    Object.fromEntries(Object.entries(CUSTOMER_KEYS_BY_FIELD).map(([key, name]) => [name, joinedDetails[key]])),
  )
  return Object.keys(customer).length ? customer : undefined
}

/** Converts a stored bill's customer record to `CustomerDetails`. The whole address becomes the first address line. */
export const toCustomerDetails = (customer: Customer = {}): CustomerDetails =>
  removeEmptyFields(
    Object.fromEntries(Object.entries(CUSTOMER_KEYS_BY_FIELD).map(([key, name]) => [key, customer[name]])),
  )

export const loadOwnerData = (userId: number) =>
  DataService.getRequest<unknown>(DataService.addSociety(encodedPath`getuserdata/${userId}`))

export function toAddressAndTaxDetails({ address, gstin_no, pan_no }: Customer = {}): CustomerDetails {
  const [unit_address_line1, ...rest] = (address ?? '').split(',')
  return removeEmptyFields({ unit_address_line1, unit_address_line2: rest.join(','), gstin: gstin_no, pan_no })
}

export const ownerToCustomerDetails = (owner?: Customer): CustomerDetails => ({
  ...toAddressAndTaxDetails(owner),
  ...renameKeys(owner?.data, { pos: 'place_of_supply' }),
})

export const tenantToCustomerDetails = ({ name, data }: Tenant): CustomerDetails => ({
  unit_address_line2: '',
  unit_name: name,
  ...renameKeys(data, { pos: 'place_of_supply', address: 'unit_address_line1', gstin_no: 'gstin' }),
})

/** Loads the sales and tenancies that show whether a customer has left the unit, for `loadCurrentCustomer`. */
export const loadSalesAndTenancies = (flat_no: string) =>
  Promise.all([loadUnitSales(flat_no), ignoreFailure(DataService.getRequest('tenanthistory', { flat_no }))])

/** Returns the customer of a stored bill or, if they have sold the unit or moved out, its current owner. */
export async function loadCurrentCustomer(
  { user_id, bill_date }: Bill,
  storedDetails: CustomerDetails,
  [sales, tenancies]: Awaited<ReturnType<typeof loadSalesAndTenancies>>,
): Promise<CustomerDetails> {
  const { unit_name: name, chNameMAP } = storedDetails
  const isSaleByCustomer = (sale: UnitSale) =>
    name ? sale.name === name : getYMD(sale.transfer_date) > getYMD(bill_date)
  const customerTenancies = parseListReply<Tenant>(tenancies).rows.filter((tenant) => name && tenant.name === name)
  const hasMovedOut =
    customerTenancies.length && customerTenancies.every(({ move_out }) => move_out && getYMD(move_out) <= today())
  if (!hasMovedOut && !sales.some(isSaleByCustomer)) return storedDetails
  return {
    ...ownerToCustomerDetails(parseListReply<Customer>(await ignoreFailure(loadOwnerData(user_id))).rows[0]),
    chNameMAP,
  }
}

/**
 * A GSTIN (tax number) consists of a state code from 01 to 38, the holder's PAN (income tax number), and three more
 * characters, of which the middle one is a Z.
 */
export const validateGST = (gstin?: string) =>
  /^(0[1-9]|[12]\d|3[0-8])[a-z]{5}\d{4}[a-z][a-z\d]z[a-z\d]/i.test(gstin ?? '')

/** This is only a warning, because the service accepts any GSTIN. */
export const getGstinWarning = ({ gstin }: CustomerDetails) =>
  gstin && !validateGST(gstin) ? LANG.GSTIN_LOOKS_WRONG : undefined
