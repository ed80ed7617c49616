/*
 * Tests both kinds of sync against the demo server: one that asks for a category first, and one
 * whose reply reports errors despite its success status.
 */
import { success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { answerDialog, demo, getShownMessages } from '@/common/testing/harness'
import { getSentBodies, getLedgerRoute, openSection } from '../testing/openSection'
import { SyncController } from './SyncController'

test('accounts are created only after a category was chosen', async () => {
  const sync = await openSection(SyncController)
  // The first answer cancels the dialog and the second chooses a category. The single body
  // expected below proves that cancelling sends nothing.
  for (const answer of [undefined, { category: 'LIABILITIES' }]) {
    void sync.syncAccount('gst')
    await answerDialog(answer)
  }
  expect(getSentBodies('PUT creategsttaxes')).toEqual([{ category: 'LIABILITIES' }])
})

test('a successful reply that contains errors is shown as an error', async () => {
  const sync = await openSection(SyncController)
  const data = { errors: 2, error: [{ message: 'R-1' }, { message: 'R-2' }] }
  demo.setReply(getLedgerRoute('POST syncpaymenttoaccount'), success(data, 'Partly synced'))
  await sync.syncBillsOrPayments('payments')
  expect(getShownMessages()).toEqual(['error: Partly synced\nR-1\nR-2'])
})
