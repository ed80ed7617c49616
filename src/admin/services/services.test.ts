import { LAKEVIEW } from '@demo/accounts/people'
import { refusal, success } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { today } from '@/common/format/dates'
import { DataService } from '@/common/http/DataService'
import { toFormData } from '@/common/http/toFormData'
import { Login } from '@/common/http/Login'
import { setPageRequestSettings } from '@/common/http/request'
import { getSignedInUser } from '@/common/session/session'
import { openUnitRemarks } from '@/admin/customers/unit-remarks/openUnitRemarks'
import {
  answerDialog,
  demo,
  expectLogged,
  getTopmostDialogProps,
  signIn,
  getShownMessages,
  useSettings,
} from '@/common/testing/harness'
import { cycles } from '../books/cycle'
import { BillingCycleService } from './BillingCycleService'
import { BillService } from './BillService'
import { getBillSummaryAdjustedTax, getFinalTaxInSummary, getFinalTotalSummary } from './billTax'
import { getOutstanding } from './getOutstanding'
import { valuesForNextScreen } from './valuesForNextScreen'
import { httpRequestInterceptor } from './httpRequestInterceptor'
import { ImportService } from './ImportService'
import { MeterService } from './MeterService'
import { PaymentService } from './PaymentService'
import { PPMService } from './PPMService'
import { selectPanic } from './selectPanic'
import { editUserObj, UserSrvc } from './UserSrvc'
import { validateNullBlank } from './validateNullBlank'

beforeEach(() => {
  setPageRequestSettings(httpRequestInterceptor)
  signIn('admin')
})

const createSheetForm = () => toFormData({ file: new File(['x'], 'units.xlsx') })

describe('requests', () => {
  test('the session comes after the query in the path, and before the other parameters', async () => {
    const { api_token, id } = getSignedInUser()
    const session = `api-token=${api_token}&user-id=${id}`
    const fetched = vi.spyOn(globalThis, 'fetch')
    demo.setReply('GET *', {})
    await DataService.getPaymentRequest('notice/markread?id=4', { all: 1 })
    await ImportService.getForms(LAKEVIEW, ['ASSET_FORM', 'PM_IMPORT_FORM'])
    expect(fetched.mock.calls.map(([address]) => address)).toEqual([
      `/demo/main/notice/markread?id=4&${session}&all=1`,
      `/demo/form/v2/society/12/form?${session}&default=0&type[]=ASSET_FORM&type[]=PM_IMPORT_FORM`,
    ])
  })

  test.each<[string, () => unknown]>([
    ['GET main/12/userbilltype', () => BillService.getUserBillType()],
    ['GET main/getBillType/12', () => BillService.getUserBillType('ALL')],
    ['POST main/syncbillstoaccount', BillService.syncToAccount],
    ['POST main/outstandingcheckaction/society/12', () => BillService.outstandingAction({})],
    ['DELETE main/bills?remarks=twice', () => BillService.deleteBills('bills?remarks=twice')],
    ['GET main/getOutstandingBalance/4?cache=0&billType=2', () => getOutstanding(4, 0, 2)],
    ['POST payment/v1/society/12/syncpaymenttoaccount', PaymentService.syncToAccount],
    ['GET payment/v1/society/12/accountingperiod?is_default=1', PaymentService.getDefaultAccountingPeriod],
    ['GET payment/v1/society/12/merchants', PaymentService.getCallMerchants],
    ['POST payment/v1/society/12/getpayments', () => PaymentService.getPayments({})],
    ['GET meter/v1/society/12/summaryreport?summary_only=0', () => MeterService.summaryReport('', '0')],
    [
      'GET meter/v1/society/12/noreadingdatewise?METER_NO_TYPE=0&from=2025-03-01&to=2025-03-31&summary_only=1',
      () => MeterService.noReadingDateWise(0, '2025-03-01', '2025-03-31', 1),
    ],
    ['GET ppm/v1/society/12/dashboard', PPMService.getTaskCount],
    ['GET form/v1/society/12/globalform?form_type=IMPORT-EXCEL', () => ImportService.getModules(LAKEVIEW)],
    ['GET form/v1/society/12/getfieldsbyformid?form_id=3', () => ImportService.getModuleFields(LAKEVIEW, 3)],
    [
      'GET form/v2/society/12/form?default=1&type=REFERRAL_FORM',
      () => ImportService.getForms(LAKEVIEW, 'REFERRAL_FORM', 1),
    ],
    ['POST form/v1/society/12/validatecolumndata', () => ImportService.validateField(LAKEVIEW, createSheetForm())],
    ['POST form/v1/society/12/importexceldata', () => ImportService.importData(LAKEVIEW, createSheetForm())],
  ])('%s', async (expected, call) => {
    const [method, address = ''] = expected.split(' ')
    const [path, query] = address.split('?')
    demo.setReply(`${method} ${path}`, success())
    await call()
    const { 'api-token': token, 'user-id': _, ...own } = demo.getRequests(`${method} ${path}`)[0]!.query
    expect([token, String(new URLSearchParams(own))]).toEqual([getSignedInUser().api_token, query ?? ''])
  })

  test.each(['{"rate":2}', { rate: 2 }])("a cycle's tariff is parsed from %j", async (tariff) => {
    demo.setReply('GET main/getBillingCycle/202403', success([{ id: 1, tariff }]))
    expect((await BillingCycleService.getBillCycle('getBillingCycle/202403'))?.tariff).toEqual({ rate: 2 })
  })

  test('a panic alarm returns who was alerted, or shows why nobody was', async () => {
    demo.setReply('POST main/panic', success({ phone_nos: ['98'] }, 'Help is coming.'))
    expect(await selectPanic({ flat_no: 'A-101' }, 'fire')).toEqual({ message: 'Help is coming.', contact: ['98'] })
    expect(demo.requests[0]?.body).toEqual({ flat_no: 'A-101', type: 'fire' })

    demo.setReply('POST main/panic', refusal('No contacts.'))
    expect(await selectPanic({}, 'fire')).toBeUndefined()
    expect(getTopmostDialogProps()?.lines).toEqual(['No contacts.'])
  })

  test('the credential for the message service is sent to no other service', async () => {
    useSettings({ MSG_BASIC_AUTH: 'c2VjcmV0' })
    demo.setReply('GET *', {})
    await DataService.getMSGRequest('template')
    await DataService.getRequest('template')
    expect(demo.requests.map(({ headers }) => headers.authorization)).toEqual(['Basic c2VjcmV0', undefined])
  })

  test('after a switch of accounts, the old session is ended and its stored values are removed', async () => {
    const previousSession = getSignedInUser()
    valuesForNextScreen.store('objCtrl', { flat_no: 'A-101' })
    signIn('supervisor')
    await Login.logout(1, previousSession)
    expect(demo.requests[0]?.query).toEqual({
      all: '1',
      'api-token': previousSession.api_token,
      'user-id': String(previousSession.id),
    })
    expect(valuesForNextScreen.take('objCtrl')).toBeUndefined()
  })

  test("only an administrator's app requests the bill plans", async () => {
    signIn('supervisor')
    expect(await BillService.getUserBillType()).toBeUndefined()
    expect(demo.requests).toEqual([])
  })

  test('after a cycle was saved, the shared look-up contains it, labelled with its month', async () => {
    await cycles.load()
    demo.setReply('POST main/addBillingCycle', success())
    demo.setReply('GET main/getBillingCycle', success([{ id: 1, cycle: 202406, display_name: 'Monthly cycle' }]))
    await BillingCycleService.addBillCycle({})
    await cycles.load()
    expect(cycles.choices).toEqual([{ value: 1, label: 'Jun-2024 - Monthly cycle' }])
  })

  test('a message says that a unit has no remarks', async () => {
    demo.setReply('POST main/unitremarks', success([]))
    await openUnitRemarks('Remarks', '')
    await openUnitRemarks('Remarks', 'A-101')
    expect(demo.requests.map(({ body }) => body)).toEqual([{ flat_no: 'A-101' }])
    expect(getShownMessages()).toEqual(['warning: Remarks not found !'])
  })
})

test.each([
  [-100, 60, { adjusted: 60, balance: 40 }, 940],
  ['-100.00', 150, { adjusted: 100, balance: 0 }, 900],
  [20, 30, { adjusted: -20, balance: 0 }, 1020],
  [-60, 60, { adjusted: 60, balance: 0 }, 940],
  ['none', 60, { adjusted: NaN, balance: NaN }, NaN],
])('opening tax %s and current tax %s on a bill of 1000', (opening, current, summary, total) => {
  expect(getFinalTaxInSummary(opening, current)).toMatchObject(summary)
  expect(getFinalTotalSummary(opening, current, 1000)).toBe(total)
  const plan = { pbal: { ttax: opening }, cur: { ttax: current } }
  expect(getBillSummaryAdjustedTax({ water: plan, power: plan, no: 7, note: null })).toBe(2 * summary.adjusted)
})

test('fields without a value are returned in the order of the rules', () => {
  const rules = { name: 1, remarks: 1, level: 1, notify: 1, date: 1 }
  expect(validateNullBlank({ name: 'Lift', notify: [], level: 0, remarks: '' }, rules)).toEqual([
    'remarks',
    'level',
    'notify',
    'date',
  ])
})

describe('users', () => {
  test('the edit form keeps all digits of a phone number', () => {
    expect(editUserObj({ phone_no: '98', alt_phone_no: '080', irn_data: 'x', flat_no: '7' })).toEqual({
      phoneNo: 98,
      altPhoneNo: '080',
      irn_data: 'x',
      flatNo: '7',
    })
  })

  test('if the service refuses a ban, an error is shown', async () => {
    demo.setReply('POST main/banUser', refusal('Not this one.'))
    expect(await new UserSrvc().changeStatus({ id: 4, banned: '0' })).toBeUndefined()
    expect(demo.requests[0]?.body).toEqual({ userId: [4] })
    expect(getShownMessages()).toEqual(['error: Not this one.'])
  })

  test.each([
    ['success', 'success: Record Added Successfully !!'],
    ['warning', 'warning: Look again.'],
    ['error', 'error: Look again.'],
  ])('shows the right message if the service answers a new user with %s', async (status, expectedMessage) => {
    demo.setReply('POST main/register', { status, message: 'Look again.' })
    const users = new UserSrvc()
    expect(Boolean(await users.addUser({ name: 'Anita' }))).toBe(status === 'success')
    expect([getShownMessages(), users.warning]).toEqual([[expectedMessage], status === 'warning'])
  })

  test('a message says that a list is empty, and after a failed request nothing is pending', async () => {
    const users = new UserSrvc()
    demo.setReply('GET main/staff', [])
    expect(await users.dataLoad('staff')).toEqual([])
    expect(getShownMessages()).toEqual(['info: No Record found for given inputs !!'])

    expectLogged(/unreachable/)
    demo.setReply('GET main/staff', NO_REPLY)
    expect([await users.dataLoad('staff'), users.loading]).toEqual([undefined, false])
  })

  test('if the service refuses a move-out, the dialog stays open', async () => {
    demo.setReply('POST main/moveouttenant', refusal('Dues are open.'))
    const pendingMoveOut = new UserSrvc().moveOutTenant({ name: 'Anita', flat_no: 'A-101' })
    expect(getTopmostDialogProps()?.lines).toEqual(['Do you really want to move out Anita, Unit No A-101?'])
    await answerDialog({ remarks: 'Lease ended', date: '' })

    demo.setReply('POST main/moveouttenant', success())
    await answerDialog({ remarks: 'Lease ended', date: '' })
    expect(await pendingMoveOut).toBe(true)
    expect(demo.requests[1]?.body).toEqual({ flat_no: 'A-101', move_out: today(), remarks: 'Lease ended' })
  })
})
