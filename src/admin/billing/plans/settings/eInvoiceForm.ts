import { addChoiceIfMissing } from '@/admin/blocks/labels'
import { LANG } from '@/common/language/texts'
import type { EInvoiceSettings } from '@/common/society/plan'
import { isFlagSet } from '@/common/society/records'
import type { Check } from '@/common/ui/inputs/checks'
import type { FieldsOf } from '@/common/ui/inputs/fields'
import { gstStateCodes } from './gstStateCodes'

type IrnVendorAccount = NonNullable<EInvoiceSettings['config']>
type Seller = NonNullable<EInvoiceSettings['seller_details']>

const STATE_CHOICES = gstStateCodes.map(({ state, code }) => ({ value: code, label: `${code} - ${state}` }))

export const IRN_VENDOR_ACCOUNT_FIELDS: FieldsOf<IrnVendorAccount> = {
  token: { type: 'password', label: LANG.TOKEN, hint: LANG.TOKEN_PROVIDER_BY_VENDOR },
  owner_id: { type: 'text', label: LANG.OWNER_ID, hint: LANG.OWNER_ID_PROVIDED_BY_VENDOR },
  gstin: { type: 'text', label: LANG.GSTIN_NO, hint: LANG.GST_NO_REGISTERED_ON_VENDOR },
}

export const SELLER_FIELDS: FieldsOf<Seller> = {
  name: { type: 'text', label: LANG.NAME },
  address: { type: 'text', label: LANG.ADDRESS },
  location: { type: 'text', label: LANG.LOCATION },
  pin: { type: 'text', label: LANG.PIN },
  state_code: {
    type: 'choice',
    label: LANG.STATE_CODE,
    choices: ({ state_code }) => addChoiceIfMissing(STATE_CHOICES, state_code),
  },
  gstin_no: { type: 'text', label: LANG.GST_NUMBER_FOR_SELLER },
}

const createIrnVendorAccountChecks = ({ token, owner_id, gstin }: IrnVendorAccount): Check[] => [
  [!token, LANG.IRN_HOST_TOKEN_IS_MANDATORY, 'token'],
  [!owner_id, LANG.IRN_HOST_OWNER_ID_IS_MANDATORY, 'owner_id'],
  [!gstin, LANG.IRN_HOST_GSTIN_IS_MANDATORY, 'gstin'],
]

const createSellerChecks = (seller: Seller): Check[] => [
  [!seller.name, LANG.SELLERS_NAME_IS_MANDATORY, 'name'],
  [!seller.address, LANG.SELLERS_ADDRESS_IS_MANDATORY, 'address'],
  [!seller.location, LANG.SELLERS_LOCATION_IS_MANDATORY, 'location'],
  [!seller.pin, LANG.SELLERS_PIN_IS_MANDATORY, 'pin'],
  [!seller.state_code, LANG.SELLERS_STATE_CODE_IS_MANDATORY, 'state_code'],
  [!seller.gstin_no, LANG.SELLERS_GSTIN_NO_IS_MANDATORY, 'gstin_no'],
]

/** If e-invoices are switched off, incomplete details can be saved. */
export function checkValidIrnConf({ enable, config, seller_details }: EInvoiceSettings): Check[] {
  if (!isFlagSet(enable)) return []
  const noVendorAccount: Check = [true, LANG.KINDLY_FILL_HOST_INFORMATION, 'token']
  const noSeller: Check = [true, LANG.KINDLY_FILL_SELLERS_INFORMATION, 'name']
  return [
    ...(config ? createIrnVendorAccountChecks(config) : [noVendorAccount]),
    ...(seller_details ? createSellerChecks(seller_details) : [noSeller]),
  ]
}
