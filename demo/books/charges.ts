import type { Charge } from '@/admin/books/charge'
import { stringifyFields } from '../core/crudHandlers'
import { findById } from '../core/records'
import type { Site } from '../core/route'
import { perSite } from '../core/perSite'
import { GST_18, GST_5, getTaxes } from './taxes'

type ChargeSample = Pick<Charge, 'code' | 'name' | 'unit_column' | 'charge'> & Partial<Charge>

/** `gl_code` is the ledger code of the account on which the income of the charge is booked. */
const CHARGE_SAMPLES: ChargeSample[] = [
  {
    code: '101',
    name: 'Maintenance',
    unit_column: 'AREA',
    charge: '3.25',
    unit: 'sq ft',
    tax_id: GST_18,
    gl_code: '4001',
    is_advance: 1,
  },
  {
    code: '102',
    name: 'Sinking Fund',
    unit_column: 'FIXED',
    charge: '450.50',
    gl_code: '2101',
    sac_code: null,
    type: null,
  },
  { code: '103', name: 'Water', unit_column: 'FIXED', charge: '320.00', tax_id: GST_5, gl_code: '4002' },
  {
    code: '201',
    name: 'Grid Power',
    unit_column: 'GRID',
    charge: '7.85',
    min_charge: '150.00',
    unit: 'kWh',
    gl_code: '4003',
  },
  {
    code: '202',
    name: 'Generator Power',
    unit_column: 'DG',
    charge: '18.40',
    unit: 'kWh',
    tax_id: GST_18,
    gl_code: '4003',
  },
  {
    code: '301',
    name: 'Late Interest',
    unit_column: 'INTEREST',
    charge: '18.00',
    config: { int_method: 'int_on_unpaid_amount' },
  },
  {
    code: '302',
    name: 'Clubhouse',
    unit_column: 'FIXED',
    charge: '250.00',
    tax_id: GST_18,
    active: '0',
    rules: null,
    config: null,
  },
  {
    code: '303',
    name: 'Extra Parking',
    unit_column: 'FIXED',
    charge: '600.00',
    tax_id: GST_18,
    applicable: 'INDIVIDUAL',
  },
]

/** The payment report counts charges with a `disp_order` below 10 as electricity. */
const createDefaultFields = (name: string, order: string, isPower: boolean) => ({
  tariff_name: name,
  min_charge: '0.00',
  applicable: 'ALL',
  charge_frequency: 'PERCYCLE',
  factor: 'CYCLE',
  calc_order: order,
  disp_order: isPower ? order : `1${order}`,
  tariff_order: order,
  report_order: order,
  tax_id: null,
  type: 'SERVICE',
  sac_code: '999598',
  is_inc_metered: 0,
  is_advance: 0,
  is_include_tariff: '1',
  from_date: '2021-04-01',
  to_date: '0000-00-00',
  active: '1',
  rules: { cluster: 'ALL' as const },
  config: { meter_no: 0 },
})

export const getCharges = perSite((): Charge[] =>
  CHARGE_SAMPLES.map((sample, n) => ({
    id: 11 + n,
    ...createDefaultFields(sample.name, String(n + 1), sample.code.startsWith('2')),
    ...structuredClone(sample),
  })),
)

export const findChargeTax = (site: Site, { tax_id }: Charge) => findById(getTaxes(site), tax_id)

/** The charge as lists contain it: with its tax. */
export function toChargeRow(site: Site, charge: Charge) {
  const tax = findChargeTax(site, charge)
  return {
    ...stringifyFields(charge, ['rules', 'config']),
    tax: tax ? stringifyFields(tax, ['gl_code', 'rules']) : null,
  }
}
