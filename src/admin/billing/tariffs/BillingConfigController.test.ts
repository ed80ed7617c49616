import { chargesOf } from '@demo/books/charges'
import { cyclesOf } from '@demo/books/cycles'
import { draftBill, type Draft } from '@demo/books/draftBill'
import { UNITS } from '@demo/books/plans'
import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { globalCons } from '@/common/society/globalCons'
import { demo, settled, told } from '@/common/testing/harness'
import type { Charge } from '@/admin/books/charge'
import { openScreen } from '@/admin/testing/openScreen'
import { BillingConfigController } from './BillingConfigController'
import { SAMPLE_CHARGE, type ChargeForm } from './charges/chargeForm'
import type { RulesEditor } from './charges/RulesEditor'
import { getSlabs, pushValue, type SlabRow } from './charges/slabs'

const [MAINTENANCE, WATER] = [11, 13]

async function update(id: number, typed: ChargeForm, changeRules: (rules: RulesEditor) => unknown = () => {}) {
  const screen = await openScreen(BillingConfigController)
  await screen.getChargeById(id)
  screen.editor.change({ ...screen.editor.charge, ...typed })
  changeRules(screen.editor.rules)
  await screen.save()
  return settled(screen)
}

const sent = () => demo.bodies('POST main/updateCharge')
const stored = (id: number) => chargesOf(demo.site).find((charge) => charge.id === id)!
const withSlabs =
  (...rows: SlabRow[]) =>
  (rules: RulesEditor) => {
    rules.slabs.push(...rows)
    rules.setPricing('slab')
  }

/** For A-101, a 2 BHK of 850 square feet. */
const billed = (id: number) =>
  (draftBill(demo.site, UNITS.twoPlans, cyclesOf(demo.site)[0]!) as Draft).bill![id]?.cur.tamt

test.each<Charge['rules']>([
  { cluster: 'ALL', slab: { '7.50': [0, 100], '3.00': [100] }, slab_type: 'OTHER', oc: { Levy: '12' } },
  { cluster: 'ALL', adv_slabs: [{ f: 0, t: 900, slab: { '1.00': [0] } }], adv_slab_attr: 'AREA' },
  { cluster: { 111: { fc: { 1: '2.5' } }, 999: { note: 'kept' } } },
  { tower: { 101: { charge: 4 } } },
])('the rules %j come back as they were', async (rules) => {
  stored(WATER).rules = rules
  const { page } = await update(WATER, { tax_id: undefined })
  expect(JSON.parse(sent()[0]!.rules)).toEqual(rules)
  expect(sent()).toMatchObject([
    {
      ...{ charge: 320, tax_id: null, to_date: '', config: { meter_no: 0 }, is_include_tariff: true },
      tax: { rules: expect.stringContaining('"SGST":') },
    },
  ])
  expect([told(), page.view]).toEqual([['success: Record Updated Successfully !!'], 'read'])
})

test('a change tells what was emptied, and drops what only the former basis has', async () => {
  const INTEREST = 16
  await update(INTEREST, { unit_column: 'FIXED', min_charge: undefined, type: undefined })
  const body = { min_charge: null, type: null, config: { meter_no: 0 } }
  expect(sent()).toEqual([expect.objectContaining(body)])
})

test('each shape keeps what was typed for it, and a refusal keeps all; only the chosen one is sent', async () => {
  demo.on('POST main/updateCharge', refusal('Bills are being generated.'))
  const { editor, page } = await update(WATER, {}, (rules) => {
    withSlabs({ from: 0, amt: 2 })(rules)
    rules.setScope('tower')
    Object.assign(rules.areas.tower[0]!.rule, { charge: 5, fc: { 2: 6 } })
    rules.otherCharges.push({ name: 'Levy', value: 0 }, { name: 'Unfinished' })
  })
  expect(sent()[0]!.rules).toBe('{"tower":{"101":{"charge":5}},"oc":{"Levy":0}}')
  editor.rules.setScope('ALL')
  expect([page.view, editor.isChanged, editor.rules.rules.slab]).toEqual(['update', true, { '2.00': [0] }])
})

test.each<[ChargeForm, SlabRow[], string]>([
  [
    {},
    [
      { to: 10, amt: 1.5 },
      { from: 10, amt: 1.499 },
    ],
    'Two slabs cannot have the same rate.',
  ],
  [{}, [{ from: 0 }], 'Please enter valid slab and charge!'],
  [{ unit_column: 'BILL' }, [], 'Kindly select the bill plan to merge as charge.'],
  [{ min_charge: -1 }, [], 'Minimum charge cannot be negative'],
  [{ to_date: '2021-03-31' }, [], 'From date should be less than To date'],
  [{ from_date: '', to_date: '2030-01-01' }, [], 'From date should be required !'],
])('%j with the slabs %j is not sent', async (typed, rows, warning) => {
  await update(WATER, typed, rows.length ? withSlabs(...rows) : undefined)
  expect([told(), sent()]).toEqual([[`warning: ${warning}`], []])
})

test('a charge of a plan with e-invoices needs its type and its code', async () => {
  demo.site.society.billTypes[0]!.custom_bill_config = { irn_config: { enable: 1 } }
  await update(12, {})
  expect(told().join()).toMatch(/Charge Type id Required.*HSN Code id Required/s)
  await update(17, { type: null })
  expect(sent()).toMatchObject([{ id: 17 }])
})

test('slabs follow on from each other, and are stored under their rounded rates', () => {
  const rows: SlabRow[] = [
    { from: 0, to: 300, amt: 1.005 },
    { from: 100, to: 200, amt: 2 },
  ]
  pushValue(rows, 'slab')
  pushValue(rows, 'slab')
  expect(told()).toEqual(['warning: Please enter valid slab and charge!'])
  rows[2]!.amt = 3
  expect(getSlabs(rows)).toEqual({ '1.01': [0, 300], '2.00': [], '3.00': [200] })
})

test.each<[string, ChargeForm, (rules: RulesEditor) => unknown, number | undefined]>([
  ['slabs', {}, withSlabs({ from: 0, to: 500, amt: 2 }, { from: 500, amt: 3 }), 2050],
  ['an other charge', { charge: 1 }, (rules) => rules.otherCharges.push({ name: 'Levy', value: 9.5 }), 859.5],
  ['a formula', { unit_column: 'FORMULA', formula: '({{12}}+{{13}})*0.02' }, () => {}, 15.41],
  [
    'another cluster',
    {},
    (rules) => {
      rules.setScope('cluster')
      rules.areas.cluster[0]!.id = '112'
    },
    undefined,
  ],
  [
    "the rate of the unit's category",
    {},
    (rules) => {
      rules.setScope('tower')
      rules.areas.tower[0] = { id: '101', byCategory: true, rule: { charge: 1, fc: { 2: 4 } } }
    },
    3400,
  ],
])('the demo site bills %s as saved', async (_, typed, changeRules, amount) => {
  await update(MAINTENANCE, typed, changeRules)
  expect(billed(MAINTENANCE)).toBe(amount)
})

test("in the set-up each new charge joins those of the set-up's plan", async () => {
  localStorage.setItem('billing-service', JSON.stringify({ billPlan: { id: 2, name: 'Electricity', charges: '[]' } }))
  const { add, editor, save, page } = await openScreen(BillingConfigController)
  for (const code of ['340', '341']) {
    add()
    editor.change({ ...editor.charge, code })
    await save()
  }
  expect(globalCons.bill_type![1]!.charges).toEqual(['201', '202', '340', '341'])
  expect([page.view, editor.charge.name, told().at(-1)]).toEqual([
    'create',
    undefined,
    'success: The bill plan has been updated.',
  ])
})

test("a set-up's plan that is not this society's gets no charge", async () => {
  localStorage.setItem('billing-service', JSON.stringify({ billPlan: { id: 99, name: 'Rent', charges: '["7"]' } }))
  const { add, editor, save } = await openScreen(BillingConfigController)
  add()
  expect(editor.charge.name).toBeUndefined()
  editor.editCharges(SAMPLE_CHARGE)
  await save()
  expect([chargesOf(demo.site).at(-1)!.name, demo.sent('POST main/12/updateBillType')]).toEqual([
    SAMPLE_CHARGE.name,
    [],
  ])
})
