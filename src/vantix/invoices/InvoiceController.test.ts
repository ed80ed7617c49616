import { refusal } from '@demo/core/route'
import { expect, onTestFinished, test } from 'vitest'
import { demo, startController, getShownMessages } from '@/common/testing/harness'
import { addOpenView } from '@/common/ui/dialogs/backStack'
import { openSiteAs } from '../work-orders/testing/openSiteAs'
import { InvoiceController } from './InvoiceController'

const getSentInvoices = (method: string) =>
  demo.requests.filter((call) => call.method === method && call.path === 'ppm/v3/invoice').map(({ body }) => body)

test('a new invoice needs a number and an amount, and is created once with its total and its vendor', async () => {
  await openSiteAs('admin')
  const form = await startController(new InvoiceController({}))
  await form.save()
  expect(getShownMessages()).toEqual(['warning: Invoice No is required!'])
  form.editor.addEdits({ 'Invoice No': '0042', Amount: -1 })
  await form.save()
  expect(getShownMessages()).toContain('warning: Amount is required!')

  form.editor.addEdits({ Amount: 1000.1, Tax: 180.2, 'Other Charges': 25 })
  const Vendor = form.vendors.value![0]!.uuid
  await form.onBlur('Vendor', Vendor)
  await Promise.all([form.save(), form.save()])
  expect([getSentInvoices('POST'), getSentInvoices('PUT')]).toMatchObject([
    [{ 'Invoice No': '0042', Total: 1205.3, Vendor }],
    [],
  ])
  expect([Boolean(form.values.uuid), form.editor.unsavedKeys]).toEqual([true, []])
})

test('keeps unsaved input when another field is saved at once, and when a save is refused', async () => {
  await openSiteAs('admin')
  const { uuid } = demo.site.graph.findAll('INVOICE')[0]!
  const dialog = addOpenView(() => {})
  onTestFinished(dialog.remove)
  const form = await startController(new InvoiceController({ uuid }))
  expect(dialog.hasChanges()).toBe(false)
  form.editor.addEdits({ Amount: 500, Tax: null })
  await form.onBlur('Vendor', '')
  expect(dialog.hasChanges()).toBe(true)
  expect(getSentInvoices('PUT')).toEqual([{ uuid, Vendor: '', site_uuid: expect.any(String), updated_by: 1 }])

  demo.setReply('PUT ppm/v3/invoice', refusal('Locked'))
  await form.save()
  expect(getSentInvoices('PUT')[1]).toMatchObject({
    Amount: 500,
    Tax: null,
    Total: 500,
    'Invoice No': expect.any(String),
  })
  expect(form.editor.unsavedKeys).toEqual(['Amount', 'Tax'])
})

test('the total includes amounts that a colleague has entered meanwhile, and no edit stays unsaved', async () => {
  await openSiteAs('admin')
  const stored = demo.site.graph.findAll('INVOICE')[0]!
  const form = await startController(new InvoiceController({ uuid: stored.uuid }))
  Object.assign(stored, { Amount: 1000, Tax: 180, 'Other Charges': null, Total: 1180 })
  form.editor.addEdits({ Amount: 2000 })
  await form.save()
  expect([getSentInvoices('PUT')[0]!.Total, form.values.Total, form.editor.unsavedKeys]).toEqual([2180, 2180, []])
})
