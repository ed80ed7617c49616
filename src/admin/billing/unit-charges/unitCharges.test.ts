import { hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { getCharges } from '@demo/books/charges'
import { getCustomCharges, getIndividualCharges } from '@demo/books/unitTerms'
import { refusal, success } from '@demo/core/route'
import { describe, expect, test } from 'vitest'
import {
  answerDialog,
  demo,
  waitUntilSettled,
  getTopmostDialogProps,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { createForm, type Fields } from '@/common/ui/inputs/fields'
import { openScreen } from '@/admin/testing/openScreen'
import { AdvanceChargeController } from './advances/AdvanceChargeController'
import { cgstSgst, Igst, NEW_CHARGE_TERM_DEFAULTS } from './custom/customCharge'
import { CustomChargeController } from './custom/CustomChargeController'
import { CustomChargeEditor } from './custom/CustomChargeEditor'
import { createImportMessages } from './individual/individualCharge'
import { UnitWiseChargesController } from './individual/UnitWiseChargesController'
import { UserBillTypeConfigController } from './plan-settings/UserBillTypeConfigController'
import { SuspendController } from './suspensions/SuspendController'

const findRequests = (end: string) => demo.requests.filter(({ path }) => path.endsWith(end))

async function answerForm(changes: object) {
  await waitUntilSettled()
  await answerDialog({ ...createForm(getTopmostDialogProps()!.fields as Fields), ...changes })
}

describe('custom charges', () => {
  test("a new charge starts with the tariff's rate, and sends the tariff's configuration", async () => {
    await openScreen(CustomChargeController)
    const editor = await startController(
      new CustomChargeEditor(undefined, () => {}, { flat_no: 'B-101', charge_id: 11 }),
    )
    await editor.Igst()
    editor.addTermObj()
    editor.setAdvanceTerms(true)
    editor.addTermObj()
    expect(await editor.addEditCharge()).toBe(true)
    const custom_config = { advance_terms: true, terms: [NEW_CHARGE_TERM_DEFAULTS] }
    expect(findRequests('usercustomcharge')[0]!.body).toEqual({
      ...{ flat_no: 'B-101', charge_id: 11, disabled: 0, tax: '{"SGST":0,"IGST":18,"CGST":0}' },
      charge: JSON.stringify({ charge: 3.25, custom_config, config: '{"meter_no":0}' }),
    })
  })

  test("a stored charge keeps its own tax rates when the tariff's rates have loaded", async () => {
    const { list } = await openScreen(CustomChargeController)
    const record = { ...list.rows[1]!, tax: '{"SGST":0,"IGST":5,"CGST":0}' }
    const editor = await startController(new CustomChargeEditor(record, () => {}))
    expect(editor.chargeData).toMatchObject({ charge: 2.9, IGST: 5, SGST: 0, disabled: true })
    expect(editor.getTaxIdBasedTax).toMatchObject({ SGST: 9 })
  })

  test('entering a rate while the tax is loading does not lose the tax', async () => {
    await openScreen(CustomChargeController)
    const editor = await startController(new CustomChargeEditor(undefined, () => {}))
    editor.updateForm({ ...editor.chargeData, flat_no: 'B-101', charge_id: 11 })
    editor.updateForm({ ...editor.chargeData, charge: 4 })
    await waitUntilSettled(editor)
    expect(editor.chargeData).toMatchObject({ charge: 4, SGST: 9, CGST: 9 })
  })

  test.each([
    ['new', undefined, '{"SGST":0,"IGST":18,"CGST":0}'],
    ['stored', '{"SGST":0,"IGST":5,"CGST":0}', '{"SGST":9,"IGST":0,"CGST":9}'],
  ])('a save waits for the rates of the chosen tax: %s', async (_, tax, saved) => {
    const { list } = await openScreen(CustomChargeController)
    const record = tax ? { ...list.rows[1]!, tax } : undefined
    const editor = new CustomChargeEditor(record, () => {}, { flat_no: 'B-101', charge_id: 11 })
    const answer = demo.holdReplies('GET main/getTax/:id')
    editor.start()
    void (tax ? editor.cgstSgst() : editor.Igst())
    const saving = editor.addEditCharge()
    answer()
    expect([await saving, findRequests('usercustomcharge')[0]!.body.tax]).toEqual([true, saved])
  })

  test("if the tax can't be loaded, a stored charge keeps its rates, and a new charge is not saved", async () => {
    const { list } = await openScreen(CustomChargeController)
    const stop = demo.setReply('GET main/getTax/:id', refusal('Not now.'))
    const stored = await startController(
      new CustomChargeEditor({ ...list.rows[1]!, tax: '{"CGST":6,"SGST":6}' }, () => {}),
    )
    await stored.Igst()
    expect(stored.chargeData).toMatchObject({ CGST: 6, SGST: 6, IGST: 0 })

    const fresh = await startController(
      new CustomChargeEditor(undefined, () => {}, { flat_no: 'B-101', charge_id: 11 }),
    )
    await fresh.addEditCharge()
    expect([getShownMessages().at(-1), findRequests('usercustomcharge')]).toEqual(['error: Not now.', []])
    stop()
    await fresh.addEditCharge()
    expect(findRequests('usercustomcharge')[0]!.body.tax).toBe('{"SGST":9,"IGST":0,"CGST":9}')
  })

  test('CGST + SGST and IGST are calculated from each other', () => {
    expect(cgstSgst({ SGST: 0, CGST: 0, IGST: 18 })).toEqual({ SGST: 9, CGST: 9, IGST: 0 })
    expect(Igst({ SGST: 9, CGST: 9, IGST: 0 })).toEqual({ SGST: 0, CGST: 0, IGST: 18 })
  })
})

describe('a save keeps what a colleague has changed in the meantime', () => {
  test("a unit's rate, when the person changes its custom fields or its tax", async () => {
    const screen = await openScreen(CustomChargeController)
    const [first, second] = getCustomCharges(demo.site)
    void screen.openCutomField(screen.list.rows[0]!)
    const editor = await startController(new CustomChargeEditor(screen.list.rows[1], () => {}))
    first!.charge = second!.charge = '{"charge":99}'
    second!.tax = '{"SGST":0,"IGST":18,"CGST":0}'
    await answerForm({ reference_no: 'MC/15' })
    editor.noGst()
    await editor.addEditCharge()
    const [details, tax] = findRequests('usercustomcharge').map(({ body }) => body)
    expect(details).toMatchObject({ charge: '{"charge":99}', data: { reference_no: 'MC/15' } })
    expect([JSON.parse(tax!.charge).charge, JSON.parse(tax!.tax)]).toEqual([99, { SGST: 0, IGST: 0, CGST: 0 }])
  })

  test('the balance of an advance, which bills reduce', async () => {
    const screen = await openScreen(AdvanceChargeController)
    const [row] = screen.chargesRpt.rows
    void screen.openAdvanceForm(row)
    demo.setReply('GET main/getAdvanceChargeByUser/:user', success([{ ...row, balance: '16000.00' }]))
    await answerForm({ cycle_amount: 2500 })
    expect(findRequests('updateAdvanceCharge')[0]!.body).toMatchObject({ balance: 16000, cycle_amount: 2500 })
  })

  test('how often a unit pays an individual charge', async () => {
    const { openIndividualChargeForm, list } = await openScreen(UnitWiseChargesController)
    void openIndividualChargeForm(list.rows[0]!)
    getIndividualCharges(demo.site)[0]!.no_of_unit = 3
    await answerForm({ remarks: 'Slot 15' })
    const [entry] = JSON.parse(findRequests('updateUserCycleCharges')[0]!.body.data)
    expect(entry).toMatchObject({ no_of_unit: 3, remarks: 'Slot 15' })
  })

  test("whether another unit's tenant is billed", async () => {
    const { list, toggleTenantTick, userbilltypeconfbulk } = await openScreen(UserBillTypeConfigController)
    const [stored, other] = list.rows
    toggleTenantTick(other!)
    demo.setReply('GET main/userbilltypeconf', success([{ ...stored, active: 1, fetch_tenant: 1 }]))
    await userbilltypeconfbulk()
    const [first, second] = findRequests('userbilltypeconfbulk')[0]!.body.data
    expect([first.fetch_tenant, second.fetch_tenant]).toEqual(['1', '1'])
  })
})

test("saving one unit's custom fields sends an active row, and keeps unsaved checkboxes of other rows", async () => {
  const screen = await openScreen(UserBillTypeConfigController)
  const [stored, other] = screen.list.rows
  expect(stored).toMatchObject({ flat_no: 'A-102', active: '0' })
  screen.toggleTenantTick(other!)
  void screen.openCutomField(stored!)
  await answerForm({ cost_centre: 'CC-9' })
  const row = { user_id: 6, active: 1, fetch_tenant: '0', custom_details: { cost_centre: 'CC-9' } }
  expect(findRequests('userbilltypeconfbulk')[0]!.body).toMatchObject({ rest_reset: 0, bill_type: 1, data: [row] })
  expect(screen.list.rows.slice(0, 2).map(screen.isTenantTicked)).toEqual([false, true])
})

test('leaving asks about unsaved checkboxes, but not about saved ones', async () => {
  const screen = await openScreen(UserBillTypeConfigController)
  screen.list.table.setFilter('A-101')
  screen.checkAllOrNone()
  expect(hasUnsavedChanges()).toBe(true)
  await screen.userbilltypeconfbulk()
  expect(screen.list.rows.filter(screen.isTenantTicked).map(({ flat_no }) => flat_no)).toEqual(['A-101'])
  expect(hasUnsavedChanges()).toBe(false)
})

describe('advances', () => {
  const newAdvance = { user_id: 4, charge_id: 11, total_advance: 900, start_date: '2031-04-01', end_date: '2031-04-01' }

  test.each([
    [{ balance: 900 }, { balance: 900, is_fixed: 0, end_date: null, cycle_amount: 0 }],
    [
      { balance: 100, is_fixed: true },
      { balance: 900, is_fixed: 1, end_date: '2031-04-01' },
    ],
    [{ balance: 900.01, is_fixed: true }, undefined],
    [{ is_fixed: true, end_date: '2031-03-31' }, undefined],
  ])('%o is sent as %o', async (more, body) => {
    void (await openScreen(AdvanceChargeController)).openAdvanceForm()
    await answerForm({ ...newAdvance, ...more })
    expect(findRequests('addAdvanceCharge').map((call) => call.body)).toMatchObject(body ? [body] : [])
  })

  test('a refused deletion is forced after a second confirmation, and keeps its remarks', async () => {
    const screen = await openScreen(AdvanceChargeController)
    void screen.openAdvConfirm(screen.chargesRpt.rows[0]!)
    void answerForm({ remarks: 'Refunded & closed' })
    await expect.poll(() => getTopmostDialogProps()?.lines).toEqual([expect.stringContaining('already used')])
    await answerDialog({})
    expect(findRequests('deleteAdvanceCharge/1/1')[0]!.query.remarks).toBe('Refunded & closed')
    expect(screen.chargesRpt.rows.map(({ id }) => id)).toEqual([2])
  })
})

test.each([
  ['a fixed charge without dates', { charge_id: 12 }, undefined],
  ['an end before the start', { charge_id: 12, from: '2031-04-02', to: '2031-04-01' }, undefined],
  [
    'a fixed charge from a day on',
    { charge_id: 12, from: '2031-04-02' },
    { charge_code: '102', from_date: '2031-04-02' },
  ],
  ['a metered charge without dates', { charge_id: 14 }, { charge_code: '201', from_date: null }],
])('suspending %s', async (_, answers, body) => {
  void (await openScreen(SuspendController)).suspendUnitCharge({ flat_no: 'A-101' })
  void answerForm(answers)
  await waitUntilSettled()
  await waitUntilSettled()
  if (body) await answerDialog({})
  expect(findRequests('addSuspendedCharge').map((call) => call.body)).toEqual(
    body ? [{ flat_no: 'A-101', ...body }] : [],
  )
})

describe('individual charges', () => {
  test('an active entry requires a count, an inactive one does not', async () => {
    const screen = await openScreen(UnitWiseChargesController)
    void screen.openIndividualChargeForm(screen.list.rows[0]!)
    await answerForm({ no_of_unit: undefined })
    expect(getShownMessages()).toEqual(['warning: Please select input No. Of Unit/Person'])
    await answerForm({ no_of_unit: undefined, active: false })
    expect(JSON.parse(findRequests('updateUserCycleCharges')[0]!.body.data)).toMatchObject([
      { id: 1, user_id: 4, active: 0 },
    ])
    expect(screen.list.rows[0]!.active).toBe(0)
  })

  test('a charge that is not billed in every cycle requires a cycle', async () => {
    getCharges(demo.site).find(({ applicable }) => applicable === 'INDIVIDUAL')!.charge_frequency = 'YEARLY'
    const screen = await openScreen(UnitWiseChargesController)
    void screen.openIndividualChargeForm(screen.list.rows[0]!)
    await answerForm({ no_of_unit: 1, active: true })
    expect(getShownMessages()).toEqual(['warning: Please select Billing Cycle !'])
    await answerForm({ no_of_unit: 1, active: true, billing_cycle_id: 1 })
    expect(JSON.parse(findRequests('updateUserCycleCharges')[0]!.body.data)).toMatchObject([{ billing_cycle_id: 1 }])
  })

  test('a refused save leaves the row unchanged', async () => {
    demo.setReply('POST main/updateUserCycleCharges', refusal('The cycle is closed.'))
    const screen = await openScreen(UnitWiseChargesController)
    void screen.openIndividualChargeForm(screen.list.rows[0]!)
    await answerForm({ no_of_unit: 7 })
    expect(getShownMessages()).toEqual(['error: The cycle is closed.'])
    expect(screen.list.rows[0]!.no_of_unit).toBe('1')
  })

  const [good, bad] = [
    { status: true, message: 'A-101' },
    { status: false, message: 'Z-999' },
  ]
  test.each([
    [
      { status: 'warning', message: 'Partly', data: [good, bad] },
      { multiMessage: ['Partly', 'Z-999', expect.stringContaining('successes'), 'A-101'] },
    ],
    [{ status: 'error', message: 'Done', data: [good] }, { multiSuccess: ['Done', 'A-101'] }],
    [{ status: 'error', message: 'None', data: [bad] }, { multiError: ['None', 'Z-999'] }],
    [{ message: 'Validation Error', data: { file: ['Too large'] } }, { multiError: ['Validation Error', 'Too large'] }],
    [{ success: false, message: 'Empty sheet' }, { multiError: ['Empty sheet'] }],
  ] as const)('the import reply %j', (reply, shown) => expect(createImportMessages(reply)).toEqual(shown))
})
