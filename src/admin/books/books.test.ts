import { getCharges } from '@demo/books/charges'
import { ELECTRICITY_PLAN, MAINTENANCE_PLAN, SAMPLE_UNITS } from '@demo/books/plans'
import { refusal, success } from '@demo/core/route'
import { dateInMonth } from '@demo/core/sampleHelpers'
import { NO_REPLY } from '@demo/createDemoSite'
import { beforeEach, describe, expect, test } from 'vitest'
import { sumAmounts } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { stringifyJsonFields } from '@/common/society/jsonFields'
import { demo, expectLogged, waitUntilSettled, waitOneTurn } from '@/common/testing/harness'
import { openShell } from '../testing/openScreen'
import { accounts, getAccountsByCategory } from './account'
import { getBillLines, parseBill } from './bill'
import { charges } from './charge'
import { CYCLE_JSON_FIELDS, lastBillMonth, parseCycle } from './cycle'
import { Outstanding } from './Outstanding'
import { createStatementPages } from './statement'

const BALANCE = 'GET main/getOutstandingBalance/:unit'

const getSentQueries = (route: string) =>
  demo.getRequests(route).map(({ query: { 'api-token': _token, 'user-id': _user, ...own } }) => own)

beforeEach(async () => void (await openShell()))

describe('records', () => {
  test('a bill has one line for each charge of its plan, and the lines add up to its total', async () => {
    const [, sent] = await DataService.getRequest<object[]>('getBillsByFlat/A-101')
    const bill = parseBill(sent!)
    await charges.load()
    expect(getBillLines(bill).map(({ chargeId, cur }) => [charges.getName(chargeId), cur.tamt, cur.ttax])).toEqual([
      ['Maintenance', 2762.5, 497.26],
      ['Sinking Fund', 450.5, 0],
      ['Water', 320, 16],
    ])
    expect([bill.cur_amt, bill.cur_tax]).toEqual(['3533.00', '513.26'])
    expect(charges.rows[0]?.tax?.rules).toEqual({ SGST: 9, CGST: 9, IGST: 0 })
  })

  test('a new charge can be told apart from the inactive charge with the same name, but bills show only the name', async () => {
    const [maintenance, , water] = getCharges(demo.site)
    Object.assign(water!, { name: maintenance!.name, active: '0' })
    await charges.reload()
    expect(charges.choices.slice(0, 3).map(({ label }) => label)).toEqual([
      'Maintenance · 101',
      'Sinking Fund',
      'Maintenance · 103 · Inactive',
    ])
    expect(charges.getName(water!.id)).toBe('Maintenance')
  })

  test("JSON text is sent back unchanged, even if it can't be parsed", () => {
    const sent = { id: 1, service_cycle: '{"METER":{"s":"","e":"2024-06-30"}}', tariff: '{"rate":' }
    const cycle = parseCycle(sent)
    expect(cycle.service_cycle?.METER?.e).toBe('2024-06-30')
    expect(stringifyJsonFields(cycle, CYCLE_JSON_FIELDS)).toEqual(sent)
  })

  test('accounts can be filtered by category', async () => {
    await accounts.load()
    expect(getAccountsByCategory('ASSETS_CASH_AND_BANK').map(({ name }) => name)).toEqual([
      'Current Account',
      'Cash in Hand',
    ])
  })

  test('the last billed month is an empty text without bills, and an error if the service refuses', async () => {
    const stopRefusal = demo.setReply('GET main/lastBillMonth', refusal('Not now.'))
    await expect(lastBillMonth.load()).rejects.toThrow()
    stopRefusal()
    const stopNoBillsReply = demo.setReply('GET main/lastBillMonth', refusal('No bill found !'))
    expect(await lastBillMonth.load()).toBe('')
    stopNoBillsReply()
    await lastBillMonth.reload()
    expect(await lastBillMonth.load()).toBe(dateInMonth(0).slice(0, 7).replace('-', ''))
  })
})

describe('outstanding', () => {
  test.each([
    [
      'each plan of a unit',
      SAMPLE_UNITS.twoPlans,
      {},
      ['Maintenance', 'Electricity'],
      [{ bill_type: '1' }, { bill_type: '2' }],
    ],
    [
      'one plan',
      SAMPLE_UNITS.twoPlans,
      { plan: '2', recalculate: false },
      ['Electricity'],
      [{ bill_type: '2', cache: '1' }],
    ],
    ['a unit without plans', SAMPLE_UNITS.noPlan, { plan: 'ALL', recalculate: true }, [undefined], [{ cache: '0' }]],
  ])('is loaded for %s', async (_, unit, options, plans, queries) => {
    const outstanding = new Outstanding()
    await outstanding.load(unit, options)
    expect(outstanding.rows.map(({ plan }) => plan?.name)).toEqual(plans)
    expect(outstanding.rows.every(({ record, loading }) => record && !loading)).toBe(true)
    expect(getSentQueries(BALANCE)).toEqual(queries)
  })

  test('if one plan fails, its row shows the reason, and can be refreshed alone', async () => {
    const stopError = demo.setReply(BALANCE, ({ query }, usual) =>
      query.bill_type === '1' ? { status: 'error', data: ['ERBL06'] } : usual(),
    )
    const outstanding = new Outstanding()
    await outstanding.load(SAMPLE_UNITS.twoPlans)
    expect(outstanding.rows.map(({ errors }) => errors)).toEqual([[LANG.GRID_READING_NOT_AVAILABLE], []])

    stopError()
    await outstanding.refresh(outstanding.rows[0])
    expect(outstanding.rows[0]).toMatchObject({ errors: [], record: { balance: '4676.01' } })
    expect(getSentQueries(BALANCE).slice(2)).toEqual([{ bill_type: '1', cache: '0' }])
  })

  test("if a unit's plans can't be loaded, an error is shown, and not a unit without plans", async () => {
    expectLogged(/unreachable/)
    const restoreService = demo.setReply('GET main/getUserBillType/*', NO_REPLY)
    const outstanding = new Outstanding()
    await outstanding.load(SAMPLE_UNITS.twoPlans)
    expect(outstanding.rows).toEqual([{ errors: [LANG.SERVICE_UNREACHABLE], loading: false }])
    restoreService()
    await outstanding.refresh(outstanding.rows[0])
    expect(outstanding.rows).toHaveLength(2)
  })

  test.each([
    [{ amount: '900.20', balance: null }, '900.20'],
    [{ amount: '900.20' }, '900.20'],
    [{ amount: 0, balance: '-50.00' }, '-50.00'],
    [{ balance: '0.00' }, '0.00'],
  ])('for the reply %j, the balance is %s', async (sent, balance) => {
    demo.setReply(BALANCE, success(sent))
    const outstanding = new Outstanding()
    await outstanding.load(SAMPLE_UNITS.paidUp)
    expect(outstanding.rows).toMatchObject([{ record: { balance } }])
  })

  test('the balance is 0 if the service has no record, but not if it refuses', async () => {
    const outstanding = new Outstanding()
    demo.setReply(BALANCE, refusal('No record found !'))
    await outstanding.load(SAMPLE_UNITS.paidUp)
    expect(outstanding.rows).toMatchObject([{ record: { balance: 0 } }])
    demo.setReply(BALANCE, refusal('Not now.'))
    await outstanding.refresh()
    expect(outstanding.rows).toMatchObject([{ record: undefined, errors: ['Not now.'] }])
  })

  test.each(['GET main/getUserBillType/12/A-101', 'GET main/getOutstandingBalance/4'])(
    'a late reply to %s is ignored after another unit was selected',
    async (route) => {
      const release = demo.holdReplies(route)
      const outstanding = new Outstanding()
      void outstanding.load(SAMPLE_UNITS.twoPlans)
      await waitOneTurn()
      await outstanding.load(SAMPLE_UNITS.inAdvance)
      release()
      await waitUntilSettled()
      expect(outstanding.rows).toMatchObject([{ plan: { id: MAINTENANCE_PLAN }, record: { balance: '-10000.00' } }])
    },
  )
})

describe('statement', () => {
  const STATEMENT = 'GET main/billing/houseStatement/*'

  test('every page uses the same plan and period, and a period without an end is ignored', async () => {
    const statement = createStatementPages(2)
    const [from, to] = [dateInMonth(-3), dateInMonth(-1, 0)]
    await statement.search({ unit: SAMPLE_UNITS.twoPlans, plan: ELECTRICITY_PLAN, from, to })
    await statement.goToPage(2)
    const [payment, bill] = statement.rows
    expect([statement.count, payment?.type_of_payment, bill?.type_of_payment]).toEqual([4, 'RECHARGE', 'DEBIT'])
    expect(sumAmounts([bill?.balance, -Number(payment?.current)])).toBe(Number(payment?.balance))

    await statement.search({ unit: SAMPLE_UNITS.twoPlans, plan: 'ALL', from })
    const period = { bill_type: '2', from_date: from, to_date: to }
    expect(getSentQueries(STATEMENT)).toEqual([period, period, {}])
  })

  test('the types of old entries are renamed, and JSON text is parsed', async () => {
    demo.setReply(
      STATEMENT,
      success([{ type_of_payment: 'DISCOUNT', data: '{"TDS":5}' }, { type_of_payment: 'ADVANCE' }]),
    )
    const statement = createStatementPages(10)
    await statement.search({ unit: SAMPLE_UNITS.paidUp })
    expect(statement.rows).toEqual([{ type_of_payment: 'CREDIT', data: { TDS: 5 } }, { type_of_payment: 'ADVANCE' }])
  })
})
