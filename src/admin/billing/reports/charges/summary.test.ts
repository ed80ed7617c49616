import { expect, test } from 'vitest'
import type { Charge } from '@/admin/books/charge'
import { getFileRows } from '@/common/ui/lists/exportList'
import { createTotalsRow } from '@/common/ui/lists/totals'
import type { SummaryRow } from './reportRow'
import { REPORT_LAYOUTS_BY_SOCIETY, createSocietyColumns } from './societyColumns'
import { createStandardSummaryColumns } from './standardColumns'
import type { SummaryColumn } from './summaryColumns'

const CHARGES = [
  { id: 1, name: 'Maintenance Charges', unit_column: 'AREA', report_order: '10', tax_id: 1, is_advance: 1 },
  { id: 2, name: 'Maintenance Reserve', unit_column: 'FIXED', report_order: '11', tax_id: 1 },
  { id: 3, name: 'Grid Power', unit_column: 'GRID', report_order: '2' },
  { id: 4, name: 'DG Power', unit_column: 'DG', report_order: '3' },
  { id: 6, name: 'Later Power', unit_column: 'GRID', report_order: '4' },
  { id: 5, name: 'Interest', unit_column: 'INTEREST', report_order: 0 },
] as Charge[]

const ROW: SummaryRow = {
  bill: {
    1: { cur: { amt: '1000.505', CGST: 90.05, SGST: 0, ttax: 90.05, cur_total: 1090.56 } },
    3: { cur: { amt: 200, tamt: 210.4, 'ED & REG Charges': 10.4 } },
    4: { cur: { tamt: 55 } },
    5: { cur: { cur_total: 12.345 } },
    cur_tax: 60,
  },
  advance_charge: { 1: { current_deducted_amt: '100.10', balance_amt: '200.20' } },
  services_data: { parkings: [{ slot_number: 12 }, { slot_number: 14 }] },
  ...{ cur_tax: 60, opn_ttax: -100, grs_total: '1500.60', elect_total: 300, net_bal_tamt: '12.50', pmt_tamt: -700 },
  ...{ ot_dbt_tamt: 20, ot_dbt_total: 23.6, ot_crt_tamt: 10, ot_crt_ttax: 1.8 },
}

function createCsv(columns: SummaryColumn[], rows: SummaryRow[]) {
  const [headings, ...lines] = getFileRows({ title: '', columns, rows, totals: createTotalsRow(columns, rows, true) })
  const getCellsUnder = (heading: string) =>
    headings!.flatMap((text, at) => (text === heading ? lines.map((line) => line[at]) : []))
  return { headings: headings!, getCellsUnder }
}

test.each([
  ['201706', ['Maintenance Service Tax', 'Maintenance SBCC', 'Maintenance KKC', 'Maintenance Total Tax']],
  ['201707', ['Maintenance CGST Tax', 'Maintenance SGST', 'Maintenance Total Tax', 'Maintenance Advance Opening']],
])('the tax columns in %s; metered and unreported charges have no columns', (month, taxes) => {
  const { headings } = createCsv(createStandardSummaryColumns(CHARGES, month), [])
  expect(headings.slice(22, 27)).toEqual(['Maintenance Charges', ...taxes])
  expect(headings.filter((text) => /Power|Interest/.test(text))).toEqual([])
})

test.each([
  ['Maintenance Charges', ['1000.51', '1000.51', '2001.01']],
  // The names of two charges begin with "Maintenance", so two columns have this heading. Each has its own total.
  ['Maintenance CGST Tax', ['90.05', '90.05', '180.10', '0.00', '0.00', '0.00']],
  ['Maintenance SGST', ['', '', '', '0.00', '0.00', '0.00']],
  ['Maintenance Advance Opening', ['300.30', '', '300.30']],
  ['Grid-Gross  Charges', ['210.40', '210.40', '420.80']],
  ['Total Electricity Charges', ['0.00', '0.00', '0.00']],
  ['Tax Adjusted', ['60.00', '50.00', '110.00']],
  ['To Recovered', ['0.00', '30.00', '30.00']],
  ['To Carry Forward', ['40.00', '0.00', '40.00']],
  ['Total Charges', ['1420.60', '1430.60', '2851.20']],
  ['Recharge', ['700.00', '700.00', '1400.00']],
  ['Total', ['-12.50', '-12.50', '-25.00']],
  ['Parking No', ['12 ,14', '-', '']],
])('the standard column "%s" with its total', (heading, cells) => {
  const second = {
    ...ROW,
    bill: { ...ROW.bill, cur_tax: 80 },
    cur_tax: 80,
    opn_ttax: -50,
    advance_charge: undefined,
    services_data: undefined,
  }
  expect(createCsv(createStandardSummaryColumns(CHARGES, '202401'), [ROW, second]).getCellsUnder(heading)).toEqual(
    cells,
  )
})

test.each([
  [18, 'Opening Grid Reading', []],
  [90, 'Grid Power', ['200.00']],
  [90, 'Total Charge', ['1440.60']],
  [45, 'Total Electricity', ['287.65']],
  [45, 'Total Charge', ['1417.00']],
  [59, 'Total Charge', ['1441']],
  [72, 'Rebate', ['11.80']],
  [72, 'Total Charge', ['1452.40']],
])('society %i: the cells under "%s"', (society, heading, cells) => {
  expect(
    createCsv(createSocietyColumns(CHARGES, REPORT_LAYOUTS_BY_SOCIETY[society]!), [ROW]).getCellsUnder(heading),
  ).toEqual(cells)
})
