import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo, getShownMessages } from '@/common/testing/harness'
import { UploadPdfController } from './UploadPdfController'

test.each([
  [[{ id: 7 }], true],
  [{ id: 7 }, true],
  [[], false],
  [{}, false],
])("if the unit's last bill is %j, a warning appears: %s", async (reply, hasBill) => {
  demo.setReply('GET main/lastBillByFlat/:unit', reply)
  const screen = await openScreen(UploadPdfController)
  screen.units = { unit: 'A-101' }
  await screen.getFirstBill()
  expect([screen.hasGeneratedBill, getShownMessages()]).toEqual([hasBill, []])
})
