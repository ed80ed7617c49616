import { markRaw } from 'vue'
import type { ChargeAmounts } from '@/admin/books/bill'
import { parseJsonObject } from '@/common/format/parseJson'
import type { Amount } from '@/common/format/money'
import { getRowsIfList } from '@/common/screen/LoadedRecord'

export type ReportChargeAmounts = ChargeAmounts & { 'ED & REG Charges'?: Amount }

/** `cur` is what was billed, `rec` is what was received. */
export type AmountKind = 'cur' | 'rec'

type AmountsByCharge = Record<number, Partial<Record<AmountKind, ReportChargeAmounts>> | undefined>

type TextValue = string | number | null

/** A bill in the monthly summary. Balances are positive when the unit owes them. */
export interface SummaryRow {
  serial_no?: TextValue
  display_unit_no?: TextValue
  name?: TextValue
  sap_code?: TextValue
  gstin_no?: TextValue
  flat_catg?: TextValue
  size_sf?: TextValue
  maint_start_date?: string | null
  grid_meter_no?: TextValue
  grid_demand_load?: TextValue
  bill_no?: TextValue
  bill?: AmountsByCharge & { cur_tax?: Amount }
  readings?: Record<number, { prev?: Amount; curr?: Amount } | undefined>
  advance_charge?: Record<number, { current_deducted_amt?: Amount; balance_amt?: Amount } | undefined>
  services_data?: { parkings?: { slot_number: TextValue }[] }
  cur_tax?: Amount
  /** The tax that is carried forward from earlier bills. It is negative if the unit has paid tax in advance. */
  opn_ttax?: Amount
  grs_total?: Amount
  /** The next four fields are the month's totals of the debit notes (`dbt`) and credit notes (`crt`). */
  ot_dbt_tamt?: Amount
  ot_dbt_total?: Amount
  ot_crt_tamt?: Amount
  ot_crt_ttax?: Amount
  opn_tamt?: Amount
  pmt_tamt?: Amount
  net_bal_tamt?: Amount
  elect_total?: Amount
}

/** A row of any of the reports. Each report fills different fields. */
export interface ReportRow extends SummaryRow {
  /** In reports on many units, a row contains the sums of one unit. Only such rows have the next two fields. */
  unitNo?: string
  currentCharges?: AmountsByCharge & { opn_amt?: Amount; bal_amt?: Amount }
  /** In reports on one unit, a row is a single record, such as a bill. Only such rows have the next three fields. */
  bill_due_date?: string
  item_payment?: AmountsByCharge
  transaction_date?: string
  /** The unit number in rows without `unitNo`. */
  flat_no?: string
  /** `amount` and `remarks` are only used in reports on credit and debit notes. */
  amount?: Amount
  remarks?: string | null
}

const JSON_FIELDS = ['bill', 'readings', 'advance_charge', 'services_data', 'currentCharges', 'item_payment']

/** `markRaw` stops Vue from tracking thousands of rows, which would make the totals several times slower. */
export function parseReportRow(rawRow: Record<string, unknown>): ReportRow {
  return markRaw<ReportRow>({
    ...rawRow,
    ...Object.fromEntries(JSON_FIELDS.map((field) => [field, parseJsonObject(rawRow[field])])),
  })
}

export const getSlots = (services: SummaryRow['services_data']) =>
  getRowsIfList<{ slot_number?: string }>(services?.parkings)
    ?.map(({ slot_number }) => slot_number)
    .join(' ,') ?? '-'
