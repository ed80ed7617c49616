import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, getShownMessages } from '@/common/testing/harness'
import { createForm, type Fields } from '@/common/ui/inputs/fields'
import { BillingConfigController } from '../BillingConfigController'

async function saveTax(id: number | undefined, enteredFields: object) {
  const { taxes } = await openScreen(BillingConfigController)
  void taxes.addTax(id)
  await answerDialog({ ...createForm(getTopmostDialogProps()!.fields as Fields), ...enteredFields })
  const taxRequests = demo.requests.filter(({ path }) => path.endsWith('/tax'))
  return { rows: taxes.table.rows, sent: taxRequests.map(({ method, body }) => ({ method, body })) }
}

test('a new tax has a rate of 18 percent by default, and appears in the list', async () => {
  const { rows, sent } = await saveTax(undefined, { name: 'Cess' })
  const codes = { gl_code: '{"SGST":"","CGST":"","IGST":""}', gl_code_sgst: '', gl_code_cgst: '', gl_code_igst: '' }
  const body = { name: 'Cess', tax_rate: 18, sap_tax_code: '', is_default: false, ...codes }
  expect(sent).toEqual([{ method: 'POST', body }])
  expect(rows.at(-1)).toMatchObject({ name: 'Cess', rules: { SGST: 9 } })
})

test('a changed tax keeps its ledger codes, although the unticked checkbox hides them', async () => {
  const { sent } = await saveTax(3, { tax_rate: 12.5 })
  const body = { id: 3, tax_rate: 12.5, gl_code: '{"SGST":"","CGST":"2302","IGST":""}' }
  expect(sent).toMatchObject([{ method: 'PUT', body }])
})

test('after a tax rate was changed, a warning names the units whose custom charges still have the old rate', async () => {
  const createCustomCharge = (flat_no: string, tax: object) => ({
    flat_no,
    charge_id: 17,
    disabled: 0,
    tax: JSON.stringify(tax),
  })
  const customCharges = [
    createCustomCharge('C-101', { SGST: 9, CGST: 9 }),
    createCustomCharge('C-102', { IGST: '28' }),
    createCustomCharge('C-103', { SGST: 0, CGST: 0 }),
  ]
  demo.setReply('GET main/usercustomcharges', customCharges)
  await saveTax(1, { tax_rate: 28 })
  await waitUntilSettled()
  expect(getShownMessages().at(-1)).toMatch(/^warning: .*: C-101$/)
})

test.each([
  [{ tax_rate: 0 }, 'warning: Inputs are required, Name and Tax'],
  [{ tax_rate: 28 }, 'error: The tax is in use.'],
])('a tax with %o is refused, and the dialog stays open', async (typed, message) => {
  demo.setReply('PUT main/society/:society/tax', refusal('The tax is in use.'))
  const { rows } = await saveTax(1, typed)
  expect(getShownMessages()).toEqual([message])
  expect(rows[0]!.tax_rate).toBe('18.00')
})
