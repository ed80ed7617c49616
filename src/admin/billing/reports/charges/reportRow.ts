import { markRaw } from 'vue'
import type { ChargeAmounts } from '@/admin/books/bill'
import { parseJsonObject } from '@/common/format/decoded'
import type { Amount } from '@/common/format/money'
import { getRowsIfList } from '@/common/screen/Loaded'

export type Figures = ChargeAmounts & { 'ED & REG Charges'?: Amount }

/** What was billed, and what was received. */
export type Side = 'cur' | 'rec'

type ByCharge = Record<number, Partial<Record<Side, Figures>> | undefined>

type Text = string | number | null

/** A bill in the monthly summary. Balances are positive when the unit owes them. */
export interface SummaryRow {
  serial_no?: Text
  display_unit_no?: Text
  name?: Text
  sap_code?: Text
  gstin_no?: Text
  flat_catg?: Text
  size_sf?: Text
  maint_start_date?: string | null
  grid_meter_no?: Text
  grid_demand_load?: Text
  bill_no?: Text
  bill?: ByCharge & { cur_tax?: Amount }
  readings?: Record<number, { prev?: Amount; curr?: Amount } | undefined>
  advance_charge?: Record<number, { current_deducted_amt?: Amount; balance_amt?: Amount } | undefined>
  services_data?: { parkings?: { slot_number: Text }[] }
  cur_tax?: Amount
  /** The tax brought forward; below 0 when it was paid in advance. */
  opn_ttax?: Amount
  grs_total?: Amount
  /** The month's debit and credit notes. */
  ot_dbt_tamt?: Amount
  ot_dbt_total?: Amount
  ot_crt_tamt?: Amount
  ot_crt_ttax?: Amount
  opn_tamt?: Amount
  pmt_tamt?: Amount
  net_bal_tamt?: Amount
  elect_total?: Amount
}

/** A row of any of the reports: each fills its own fields. */
export interface ReportRow extends SummaryRow {
  /** Of a unit's bills or payments, added up over the period. */
  unitNo?: string
  currentCharges?: ByCharge & { opn_amt?: Amount; bal_amt?: Amount }
  /** Of a single bill or payment. */
  bill_due_date?: string
  item_payment?: ByCharge
  transaction_date?: string
  /** Of a note. */
  flat_no?: string
  amount?: Amount
  remarks?: string | null
}

const TEXTS = ['bill', 'readings', 'advance_charge', 'services_data', 'currentCharges', 'item_payment']

/** Nobody edits these rows, and watching thousands of them would make every total several times slower. */
export function readReportRow(sent: Record<string, unknown>): ReportRow {
  return markRaw<ReportRow>({
    ...sent,
    ...Object.fromEntries(TEXTS.map((field) => [field, parseJsonObject(sent[field])])),
  })
}

export const getSlots = (services: SummaryRow['services_data']) =>
  getRowsIfList<{ slot_number?: string }>(services?.parkings)
    ?.map(({ slot_number }) => slot_number)
    .join(' ,') ?? '-'
