import { toSentence } from '@/common/format/wording'

export interface Variable {
  label: string
  /** The path to the value in the bill's data. */
  path: string
}

export interface Charge {
  id: number
  name: string
}

const splitWords = (text: string) => text.trim().split(/\s+/)

const VARIABLE_PATHS = [
  ...splitWords(`address alt_email alt_name alt_phone_no alt_vehicle_no arr_amt arr_tax bal_amt bal_tax bill_date
    bill_due_date bill_start_date bill_end_date bill_no billing_month block created_at cur_amt cur_tax dg_demand_load
    dg_meter_no display_unit_no email flat_category flat_catg gas_meter_no grid_demand_load grid_meter_no meter_seal_no
    handover_date maint_start_date maint_start_date_effective min_pmt_date name no_of_parking opn_tamt opn_ttax
    owner_alt_email owner_alt_phone_no parking_no pbal_tamt pbal_ttax phone_no`),
  ...splitWords('charge charge_tax discount discount_tax payment payment_tax').map((field) => `pmt_summary.${field}`),
  'possession_date',
  ...splitWords(
    'address brand_name cin email gstin_no is_business location name pan_no phone_no pin pos state_code',
  ).map((field) => `bill_data.user.${field}`),
  ...splitWords('remarks salutation sap_code serial_no size_sf social_start_date society_id tower vehicle_no'),
]

/** Labels that `createLabel` can't derive from the path. The keys are paths in the bill's data. */
const SPECIAL_LABELS: Record<string, string> = {
  alt_email: 'Alternate Email No',
  arr_amt: 'Arrear Amount',
  billing_month: 'Billing Cycle',
  display_unit_no: 'Flat No.',
  flat_category: 'Flat Area',
  flat_catg: 'Flat Category',
  min_pmt_date: 'Minimum Payment Amount',
  opn_tamt: 'Open Total Amount',
  pbal_tamt: 'Previous Total Amount',
  pbal_ttax: 'Previous Total Tax',
  'pmt_summary.charge': 'Debit Amount',
  'pmt_summary.charge_tax': 'Debit Tax',
  'pmt_summary.discount': 'Credit Amount',
  'pmt_summary.discount_tax': 'Payment Discount Tax',
  'pmt_summary.payment': 'Payment Amount',
  'pmt_summary.payment_tax': 'Payment Discount',
  'bill_data.user.gstin_no': 'Billed User Gstin',
  remarks: 'Bill Remarks',
  salutation: 'Surname',
  size_sf: 'Size',
}

const createLabel = (path: string) => toSentence(path.replace('bill_data.user.', 'billed_user_')).trim()

export const BILL_VARIABLES: Variable[] = VARIABLE_PATHS.map((path) => ({
  path,
  label: SPECIAL_LABELS[path] ?? createLabel(path),
}))

export const SOCIETY_VARIABLES: Variable[] = [{ label: 'Society Address', path: 'address' }]

const CHARGE_FIELD_LABELS = {
  tamt: 'Amount',
  SGST: 'SGST',
  CGST: 'CGST',
  ttax: 'Total Tax',
  cur_total: 'Current Total',
}

export const createChargeVariables = ({ id, name }: Charge): Variable[] =>
  Object.entries(CHARGE_FIELD_LABELS).map(([field, label]) => ({
    label: `${name} -${label}`,
    path: `bill[${id}].cur.${field}`,
  }))
