import { getCharges } from '@demo/books/charges'
import { getCycles } from '@demo/books/cycles'
import { calculateBill, type BillDraft } from '@demo/books/calculateBill'
import { SAMPLE_UNITS } from '@demo/books/plans'
import { refusal } from '@demo/core/route'
import { describe, expect, test } from 'vitest'
import { globalCons } from '@/common/society/globalCons'
import { answerDialog, demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import type { Charge } from '@/admin/books/charge'
import { createClusterCategoryLookUp } from '@/admin/services/flatCategories'
import { openScreen } from '@/admin/testing/openScreen'
import { BillingConfigController } from './BillingConfigController'
import type { ChargeForm } from './charges/chargeForm'
import type { RulesEditor } from './charges/RulesEditor'
import { getSlabs, updateNextSlabStart, pushValue, type SlabRow } from './charges/slabs'

const [MAINTENANCE, WATER] = [11, 13]

async function updateCharge(
  id: number,
  enteredFields: ChargeForm,
  changeRules: (rules: RulesEditor) => unknown = () => {},
) {
  const screen = await openScreen(BillingConfigController)
  await screen.getChargeById(id)
  screen.editor.updateForm({ ...screen.editor.charge, ...enteredFields })
  changeRules(screen.editor.rulesEditor)
  await screen.saveCharge()
  return waitUntilSettled(screen)
}

const getSentCharges = () => demo.getBodies('POST main/updateCharge')
const findStoredCharge = (id: number) => getCharges(demo.site).find((charge) => charge.id === id)!
const createSlabChange =
  (...rows: SlabRow[]) =>
  (rules: RulesEditor) => {
    rules.slabs.push(...rows)
    rules.setPricing('slab')
  }

/** The amount that unit A-101 pays for this charge. The unit has 850 square feet and the category "2 BHK". */
const getBilledAmount = (id: number) =>
  (calculateBill(demo.site, SAMPLE_UNITS.twoPlans, getCycles(demo.site)[0]!) as BillDraft).bill![id]?.cur.tamt

test.each<Charge['rules']>([
  { cluster: 'ALL', slab: { '7.50': [0, 100], '5.00': [], '3.00': [100] }, slab_type: 'OTHER', oc: { Levy: '12' } },
  { cluster: 'ALL', adv_slabs: [{ f: 0, t: 900, slab: { '1.00': [0] } }], adv_slab_attr: 'AREA' },
  { cluster: { 111: { fc: { 1: '2.5' } }, 999: { note: 'kept' } } },
  { tower: { 101: { charge: 4 } } },
])('a save without changes sends the rules %j as they were stored', async (rules) => {
  findStoredCharge(WATER).rules = rules
  const { page } = await updateCharge(WATER, { tax_id: undefined })
  expect(JSON.parse(getSentCharges()[0]!.rules)).toEqual(rules)
  expect(getSentCharges()).toMatchObject([
    {
      ...{ charge: 320, tax_id: null, to_date: '', config: { meter_no: 0 }, is_include_tariff: true },
      tax: { rules: expect.stringContaining('"SGST":') },
    },
  ])
  expect([getShownMessages(), page.view]).toEqual([['success: Record Updated Successfully !!'], 'read'])
})

test('an update sends null for emptied fields, and removes settings that only the previous basis has', async () => {
  const INTEREST = 16
  await updateCharge(INTEREST, { unit_column: 'FIXED', min_charge: undefined, type: undefined })
  const body = { min_charge: null, type: null, config: { meter_no: 0 } }
  expect(getSentCharges()).toEqual([expect.objectContaining(body)])
})

test("a save keeps a colleague's changes, even to the rate of a different tower", async () => {
  findStoredCharge(WATER).rules = { tower: { 101: { charge: 4 }, 102: { charge: 5 } } }
  const screen = await openScreen(BillingConfigController)
  await screen.getChargeById(WATER)
  Object.assign(findStoredCharge(WATER), {
    charge: '350.00',
    rules: { tower: { 101: { charge: 9 }, 102: { charge: 5 } } },
  })
  screen.editor.updateForm({ ...screen.editor.charge, sac_code: '9995' })
  screen.editor.rulesEditor.rowsByArea.tower[1]!.rule.charge = 6
  await screen.saveCharge()
  expect(getSentCharges()).toMatchObject([{ charge: 350, sac_code: '9995' }])
  expect(JSON.parse(getSentCharges()[0]!.rules)).toEqual({ tower: { 101: { charge: 9 }, 102: { charge: 6 } } })
})

test('only the chosen kind of rules is sent, but the form keeps the others too, also after a refusal', async () => {
  demo.setReply('POST main/updateCharge', refusal('Bills are being generated.'))
  const { editor, page } = await updateCharge(WATER, {}, (rules) => {
    createSlabChange({ from: 0, amt: 2 })(rules)
    rules.setScope('tower')
    Object.assign(rules.rowsByArea.tower[0]!.rule, { charge: 5, fc: { 2: 6 } })
    rules.otherCharges.push({ name: 'Levy', value: 0 }, { name: 'Unfinished' })
  })
  expect(getSentCharges()[0]!.rules).toBe('{"tower":{"101":{"charge":5}},"oc":{"Levy":0}}')
  editor.rulesEditor.setScope('ALL')
  expect([page.view, editor.isChanged, editor.rulesEditor.editedRules.slab]).toEqual(['update', true, { '2.00': [0] }])
})

test.each<[ChargeForm, SlabRow[], string]>([
  [
    {},
    [
      { to: 10, amt: 1.5 },
      { from: 10, amt: 1.5 },
    ],
    "Two slabs can't have the same rate.",
  ],
  [{}, [{ from: 0, amt: 1.499 }], 'Number upto 2 decimal place is allowed'],
  [{}, [{ from: 0 }], 'Please enter valid slab and charge!'],
  [
    {},
    [
      { from: 0, to: 100, amt: 1 },
      { from: 80, amt: 2 },
    ],
    'Please enter valid slab and charge!',
  ],
  [
    {},
    [
      { from: 0, amt: 1 },
      { from: 100, to: 200, amt: 2 },
    ],
    'Please enter valid slab and charge!',
  ],
  [{}, [{ from: 100, to: 50, amt: 2 }], 'Please enter valid slab, From value should be less than To value'],
  [{ charge: undefined }, [], 'Please enter charge'],
  [{ unit_column: 'FORMULA' }, [], 'Please fill in this field.'],
  [{ unit_column: 'BILL' }, [], 'Kindly select the bill plan to merge as charge.'],
  [{ min_charge: -1 }, [], 'Minimum charge cannot be negative'],
  [{ to_date: '2021-03-31' }, [], 'From date should be less than To date'],
  [{ from_date: '', to_date: '2030-01-01' }, [], 'From date should be required !'],
])('a charge with %j and the slabs %j is not sent', async (typed, rows, warning) => {
  await updateCharge(WATER, typed, rows.length ? createSlabChange(...rows) : undefined)
  expect([getShownMessages(), getSentCharges()]).toEqual([[`warning: ${warning}`], []])
})

test('a charge by cluster needs its own rate unless every cluster has one, and a charge by slabs needs a slab', async () => {
  const { editor } = await updateCharge(WATER, { charge: undefined }, (rules) => {
    rules.setScope('cluster')
    rules.addMore('cluster')
    rules.rowsByArea.cluster[0]!.rule.charge = 3
  })
  expect(getShownMessages()).toEqual(['warning: Please enter charge'])
  const [first, second] = editor.rulesEditor.rowsByArea.cluster
  second!.rule.charge = 3
  Object.assign(first!, { hasCategoryRates: true, rule: { fc: {} } })
  for (const { id } of await createClusterCategoryLookUp(first!.id).load()) {
    expect(editor.needsRate).toBe(true)
    first!.rule.fc[id] = 4
  }
  expect(editor.needsRate).toBe(false)
  editor.rulesEditor.setScope('ALL')
  editor.rulesEditor.setPricing('slab')
  editor.rulesEditor.slabs.pop()
  await editor.addCharge()
  expect([getShownMessages().at(-1), getSentCharges()]).toEqual(['warning: Please enter valid slab and charge!', []])
})

test('stored slabs that overlap can get new rates', async () => {
  findStoredCharge(WATER).rules = { cluster: 'ALL', slab: { '1.00': [0], '2.00': [100] } }
  await updateCharge(WATER, {}, ({ slabs }) => (slabs[0]!.amt = 1.5))
  expect(JSON.parse(getSentCharges()[0]!.rules).slab).toEqual({ '1.50': [0], '2.00': [100] })
})

test('a charge needs a type and a tax code if a plan with e-invoices contains it', async () => {
  const [plan, other] = demo.site.society.billTypes
  plan!.custom_bill_config = other!.custom_bill_config = { irn_config: { enable: 1 } }
  Object.assign(other!, { charges: '' })
  await updateCharge(12, {})
  expect(getShownMessages().join()).toMatch(/Charge Type id Required.*HSN Code id Required/s)
  await updateCharge(17, { type: null })
  expect(getSentCharges()).toMatchObject([{ id: 17 }])
})

test('each slab begins where the previous one ends, and is stored under its rounded rate', () => {
  const rows: SlabRow[] = [
    { from: 0, to: 300, amt: 1.005 },
    { from: 100, to: 200, amt: 2 },
  ]
  pushValue(rows, 'slab')
  pushValue(rows, 'slab')
  expect(getShownMessages()).toEqual(['warning: Please enter valid slab and charge!'])
  rows[2]!.amt = 3
  expect(getSlabs(rows)).toEqual({ '1.01': [0, 300], '2.00': [], '3.00': [200] })
  rows[1]!.to = 400
  updateNextSlabStart(rows, 1)
  expect(getSlabs(rows)).toEqual({ '1.01': [0, 300], '2.00': [300, 400], '3.00': [400] })
})

test.each<[string, ChargeForm, (rules: RulesEditor) => unknown, number | undefined]>([
  ['slabs', {}, createSlabChange({ from: 0, to: 500, amt: 2 }, { from: 500, amt: 3 }), 2050],
  ['an other charge', { charge: 1 }, (rules) => rules.otherCharges.push({ name: 'Levy', value: 9.5 }), 859.5],
  ['a formula', { unit_column: 'FORMULA', formula: '({{12}}+{{13}})*0.02' }, () => {}, 15.41],
  [
    'another cluster',
    {},
    (rules) => {
      rules.setScope('cluster')
      rules.rowsByArea.cluster[0]!.id = '112'
    },
    undefined,
  ],
  [
    "the rate of the unit's category",
    {},
    (rules) => {
      rules.setScope('tower')
      rules.rowsByArea.tower[0] = { id: '101', hasCategoryRates: true, rule: { charge: 1, fc: { 2: 4 } } }
    },
    3400,
  ],
])('the demo site bills a charge with %s as it was saved', async (_, typed, changeRules, amount) => {
  await updateCharge(MAINTENANCE, typed, changeRules)
  expect(getBilledAmount(MAINTENANCE)).toBe(amount)
})

describe('in the billing set-up', () => {
  async function openStep(planId: number) {
    localStorage.setItem('billing-service', JSON.stringify({ billPlan: { id: planId } }))
    const screen = await openScreen(BillingConfigController)
    await screen.openNewChargeForm()
    return screen
  }

  async function addTwoCharges(planId: number, addsToPlan = true) {
    const screen = await openStep(planId)
    const proposedCharge = screen.editor.charge
    screen.addsNewChargesToPlan = addsToPlan
    // Meanwhile, a colleague adds a charge to the same plan.
    demo.site.society.billTypes[1]!.charges!.push('103')
    for (const code of [proposedCharge.code, '350']) {
      screen.editor.updateForm({ ...screen.editor.charge, name: 'Monthly charge', code, charge: 200 })
      await screen.saveCharge()
    }
    return { ...screen, proposed: proposedCharge }
  }

  test("new charges are added to the set-up's plan, and the suggested charge has an unused code", async () => {
    getCharges(demo.site)[1]!.code = '340'
    const { proposed, page } = await addTwoCharges(2)
    expect(proposed).toMatchObject({ name: 'Monthly charge', code: '341', tax_id: undefined })
    expect(proposed.charge).toBeUndefined()
    expect(globalCons.bill_type![1]!.charges).toEqual(['201', '202', '103', '341', '350'])
    expect([page.view, getShownMessages().at(-1)]).toEqual(['create', 'success: The bill plan has been updated.'])
  })

  test('if a new charge could not be added to the plan, the person can try again', async () => {
    const { editor, saveCharge } = await openStep(2)
    editor.updateForm({ ...editor.charge, code: '340', charge: 200 })
    const accept = demo.setReply('POST main/12/updateBillType', refusal('Not now.'))
    const saving = saveCharge()
    await waitUntilSettled()
    accept()
    await answerDialog({})
    await saving
    expect([demo.getRequests('POST main/addCharge').length, globalCons.bill_type![1]!.charges]).toEqual([
      1,
      ['201', '202', '340'],
    ])
  })

  test.each([
    ['was unticked', 2, false],
    ["is not this society's", 99, true],
  ])('a plan that %s gets no charge', async (_, planId, joinsPlan) => {
    await addTwoCharges(planId, joinsPlan)
    expect([demo.getRequests('POST main/addCharge').length, demo.getRequests('POST main/12/updateBillType')]).toEqual([
      2,
      [],
    ])
  })
})
