import { dateInMonth } from '@demo/core/sampleHelpers'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { getYM } from '@/common/format/billingMonths'
import { globalCons } from '@/common/society/globalCons'
import { answerDialog, demo, getTopmostDialogProps, getShownMessages } from '@/common/testing/harness'
import { CanceledBillController } from '../exceptions/CanceledBillController'
import { DeleteBillController } from './DeleteBillController'

const month = getYM(dateInMonth(0), '')
const TOWER_C = { billType: 1, billCycle: month, units: { tower: 'C' }, remarks: 'Rate & tax wrong' }

async function openQuestion(changes = {}) {
  const deletion = await openScreen(DeleteBillController)
  deletion.selectedItem = { ...TOWER_C, ...changes }
  void deletion.openDeleteBillConfirm()
  return deletion
}

test.each([
  [{ billType: undefined }, 'Select Bill Plan !'],
  [{ billCycle: '200001' }, 'Select Billing Cycle'],
  [{ units: {} }, 'Select Cluster/Tower/Unit'],
])('%j shows a warning instead of the question', async (changes, text) => {
  await openQuestion(changes)
  expect([getShownMessages(), getTopmostDialogProps()]).toEqual([[`warning: ${text}`], undefined])
})

test("a tower's bills of the chosen month are deleted, and then listed as cancelled", async () => {
  await openQuestion()
  expect(getTopmostDialogProps()?.lines).toEqual(['Do you want to delete bills for selected units ?', 'tower, C'])
  await answerDialog({})
  const sent = demo.requests.find(({ method }) => method === 'DELETE')
  expect(sent?.query).toMatchObject({ flat_like: 'C', billing_month: month, bill_type: '1', delete_it: 'true' })

  const canceled = new CanceledBillController()
  canceled.billDetail = { billing_month: month, units: { unit: 'C-101' } }
  await canceled.getCancledBill()
  expect(canceled.list.table.rows).toMatchObject([{ flat_no: 'C-101', remarks: 'Rate & tax wrong' }])
})

test.each([
  [{ tower: 'B' }, 'tower, B, B1'],
  [{ cluster: 'N' }, 'cluster, N, NE'],
  [{ unit: 'A-1' }, 'unit, A-1, A-10'],
  [{ unit: 'A-10' }, 'unit, A-10'],
])('for %j, the question names everything whose bills the service deletes: %s', async (units, text) => {
  const deletion = await openScreen(DeleteBillController)
  Object.assign(globalCons, { tower: { 1: 'B', 2: 'B1' }, block: { 3: 'N', 4: 'NE' } })
  globalCons.users = ['A-1', 'A-10', 'B-1'].map((flat_no, id) => ({
    id,
    name: '',
    flat_no,
    displayUnitText: `${flat_no} - Anita Desai`,
  }))
  deletion.selectedItem = { ...TOWER_C, units }
  void deletion.openDeleteBillConfirm()
  expect(getTopmostDialogProps()?.lines).toContain(text)
})

test('each unit whose bill was not deleted is listed with each reason', async () => {
  demo.setReply('DELETE main/deleteBills', {
    status: 'warning',
    data: { 'C-101': ['Paid', 'Locked'], 'C-102': ['Paid'] },
  })
  const deletion = await openQuestion()
  await answerDialog({})
  expect(deletion.display).toEqual({ billGenError: ['C-101: Paid', 'C-101: Locked', 'C-102: Paid'] })
})
