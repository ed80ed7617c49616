import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { DataService } from '@/common/http/DataService'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, getShownMessages } from '@/common/testing/harness'
import { createForm, type Fields } from '@/common/ui/inputs/fields'
import { createMerchantFromMaster, createMerchantBody, createMerchantFields, type Merchant } from './merchant'
import { MerchantController } from './MerchantController'

const data = '{"payment_data":{"currency":"INR"},"credentials":{"key":"k1"}}'
const stored: Merchant = {
  id: 7,
  name: 'Pay',
  data,
  enable: '1',
  other_detail: '{"allowed_plans":{"3":"true","4":"0"},"fee":2}',
}

const createSavedBody = (merchant: Merchant, enteredValues = {}) =>
  createMerchantBody(merchant, { ...createForm(createMerchantFields(merchant)), ...enteredValues })

test("a merchant made from a master has the master's fields, but neither its id nor its plans", () => {
  expect(createSavedBody(createMerchantFromMaster(stored))).toMatchObject({ id: undefined, data, other_detail: '{}' })
  expect(createMerchantFields(stored)['credentials.key']!.type).toBe('password')
})

test("an edit keeps the data that the form doesn't show", () => {
  expect(createSavedBody(stored, { plans: ['3', '5'], 'credentials.key': 'k2' })).toMatchObject({
    id: 7,
    data: data.replace('k1', 'k2'),
    other_detail: '{"allowed_plans":{"3":"true","5":"1"},"fee":2}',
  })
})

test("an account is created from a master, stays open after a refusal, and later keeps a colleague's changes", async () => {
  const { merchants, getMasterMerchant, selectSaveMasterMercants } = await openScreen(MerchantController)
  void getMasterMerchant()
  await waitUntilSettled()
  await answerDialog((getTopmostDialogProps()!.list as Merchant[])[1])
  const form = { ...createForm(getTopmostDialogProps()!.fields as Fields), 'credentials.access_code': 'c1' }

  const call = 'POST payment/v1/society/:society/merchant'
  const accept = demo.setReply(call, refusal('Unknown code'))
  await answerDialog(form)
  expect(getShownMessages()).toEqual(['error: Unknown code'])
  accept()
  await answerDialog({ ...form, plans: ['2'], enable: true })
  expect(merchants.rows.map(({ name }) => name)).toEqual(['Harbour Pay', 'Lakeside Bank Collect'])

  // A colleague changes it while it is open here.
  const { id } = merchants.rows[1]!
  void selectSaveMasterMercants(merchants.rows[1]!)
  await waitUntilSettled()
  const open = createForm(getTopmostDialogProps()!.fields as Fields)
  await DataService.postPMTRequest(
    DataService.societyPath('merchant'),
    createSavedBody(merchants.rows[1]!, { plans: ['1', '2'] }),
  )
  await answerDialog({ ...open, remarks: 'Main desk' })
  expect(merchants.rows.find((row) => row.id === id)).toMatchObject({
    other_detail: '{"allowed_plans":{"1":"1","2":"1"}}',
    remarks: 'Main desk',
  })
})
