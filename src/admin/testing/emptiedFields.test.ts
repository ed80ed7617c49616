import { expect, test } from 'vitest'
import { ConfigurationController } from '@/admin/billing/items/ConfigurationController'
import { AdvanceChargeController } from '@/admin/billing/unit-charges/advances/AdvanceChargeController'
import { NaturesController } from '@/admin/help-desk/complaints/set-up/NaturesController'
import { RemindersController } from '@/admin/settings/reminders/RemindersController'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, startController } from '@/common/testing/harness'
import { createForm, type Fields } from '@/common/ui/inputs/fields'
import { openScreen, openShell } from './openScreen'

const getLastBody = () => demo.requests.findLast(({ method }) => method !== 'GET')!.body

/** Empties the optional number and search fields of the open dialog, saves, and returns what was sent for them. */
async function emptyOptionalFields() {
  await waitUntilSettled()
  const fields = getTopmostDialogProps()!.fields as Fields
  const emptied = Object.entries(fields).flatMap(([name, { type, required, initialValue }]) =>
    ['number', 'amount', 'search'].includes(type) && !required && initialValue ? name : [],
  )
  await answerDialog({ ...createForm(fields), ...Object.fromEntries(emptied.map((name) => [name, undefined])) })
  return Object.fromEntries(emptied.map((name) => [name, getLastBody()[name]]))
}

// If a request leaves out a field, the service keeps its old value.
test.each<[string, () => Promise<unknown>, object]>([
  [
    'a sub-nature',
    async () => {
      await openShell()
      const natures = await startController(new NaturesController(() => {}))
      void natures.updateComplaintSubCatg({ ...natures.complaintSubNature.rows[0]!, disp_order: 3 })
    },
    { disp_order: null },
  ],
  [
    'a reminder',
    async () => {
      await openShell()
      const reminders = await startController(new RemindersController())
      void reminders.editReminder(reminders.list.rows.find(({ before }) => before))
    },
    { before: null },
  ],
  [
    'an advance',
    async () => {
      const advances = await openScreen(AdvanceChargeController)
      void advances.openAdvanceForm({ ...advances.chargesRpt.rows[0]!, is_fixed: 0, balance: 10, cycle_amount: 10 })
    },
    { balance: null, cycle_amount: 0 },
  ],
  [
    'a price',
    async () => {
      const items = await openScreen(ConfigurationController)
      await items.loadItem(items.list.rows[0]!)
      void items.updateChildItem({ ...items.prices.rows[0]!, price: 5 })
    },
    { price: null },
  ],
])('when a field of %s is emptied, the request contains an empty value', async (_, open, sent) => {
  await open()
  expect(await emptyOptionalFields()).toEqual(sent)
})
