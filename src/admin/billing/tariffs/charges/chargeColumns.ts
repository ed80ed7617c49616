import { activeColumn } from '@/admin/blocks/activeColumn'
import { getLabel } from '@/admin/blocks/labels'
import { getRateText, type Charge } from '@/admin/books/charge'
import { cycles } from '@/admin/books/cycle'
import { taxes } from '@/admin/books/tax'
import { fullmonthyear } from '@/common/format/billingMonths'
import { formatDate } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import type { Column } from '@/common/ui/lists/Column'
import { APPLICABILITY_LABELS, CHARGE_BASIS_LABELS, FREQUENCY_LABELS } from './chargeChoices'
import { getEndDate } from './chargeForm'

const formatValidity = (charge: Charge) =>
  [formatDate(charge.from_date), formatDate(getEndDate(charge))].filter(Boolean).join(' – ')

const getTaxName = ({ tax, tax_id }: Charge) => taxes.getName(tax_id) || (tax?.name ?? '')

export const CHARGE_COLUMNS: Column<Charge>[] = [
  { key: 'name', label: LANG.CHARGE_NAME },
  {
    key: 'applicable',
    label: LANG.APPLICABLE_ON,
    text: ({ applicable }) => getLabel(APPLICABILITY_LABELS, applicable),
  },
  { key: 'charge', label: LANG.CHARGE, numeric: true, text: getRateText },
  {
    key: 'charge_frequency',
    label: LANG.CHARGE_FREQUENCY,
    text: (row) => getLabel(FREQUENCY_LABELS, row.charge_frequency),
  },
  { key: 'from_date', label: LANG.DATE, hidden: true, text: formatValidity },
  {
    key: 'unit_column',
    label: LANG.UNIT_COLUMN,
    text: ({ unit_column }) => getLabel(CHARGE_BASIS_LABELS, unit_column),
  },
  {
    key: 'billing_cycle',
    label: LANG.BILLING_CYCLE,
    text: (row) => fullmonthyear(cycles.findById(row.billing_cycle)?.cycle),
  },
  activeColumn('active', LANG.ACTIVE),
  { key: 'tax_id', label: LANG.TAX, text: getTaxName, sort: getTaxName },
]

/** The first column contains the buttons that open the charges, so it shows the name, not the id. */
export const TARIFF_COLUMNS: Column<Charge>[] = [
  CHARGE_COLUMNS[0]!,
  { key: 'id', label: LANG.ID },
  ...CHARGE_COLUMNS.slice(1),
  { key: 'sac_code', label: LANG.HSN_CODE },
  { key: 'code', label: LANG.CHARGE_CODE, hidden: true },
  { key: 'gl_code', label: LANG.GL_CODE, hidden: true },
  { key: 'profit_center', label: LANG.PROFIT_CENTER, hidden: true },
  { key: 'report_order', label: LANG.REPORT_ORDER, hidden: true, numeric: true },
  { key: 'disp_order', label: LANG.ORDER, numeric: true },
]
