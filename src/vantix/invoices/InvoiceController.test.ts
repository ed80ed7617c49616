import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { demo, started, told } from '@/common/testing/harness'
import { atSite } from '../work-orders/testing/atSite'
import { InvoiceController } from './InvoiceController'

const sent = (method: string) =>
  demo.requests.filter((call) => call.method === method && call.path === 'ppm/v3/invoice').map(({ body }) => body)

test('a new invoice needs a number and an amount, and is created once with its total and its vendor', async () => {
  await atSite('admin')
  const form = await started(new InvoiceController({}))
  await form.save()
  expect(told()).toEqual(['warning: Invoice No is required!'])
  form.editor.edit({ 'Invoice No': '0042', Amount: -1 })
  await form.save()
  expect(told()).toContain('warning: Amount is required!')

  form.editor.edit({ Amount: 1000.1, Tax: 180.2, 'Other Charges': 25 })
  const Vendor = form.vendors.value![0]!.uuid
  await form.onBlur('Vendor', Vendor)
  await Promise.all([form.save(), form.save()])
  expect([sent('POST'), sent('PUT')]).toMatchObject([[{ 'Invoice No': '0042', Total: 1205.3, Vendor }], []])
  expect([Boolean(form.values.uuid), form.editor.unsavedKeys]).toEqual([true, []])
})

test('neither a field that saves itself nor a refused save loses what was typed', async () => {
  await atSite('admin')
  const { uuid } = demo.site.graph.all('INVOICE')[0]!
  const form = await started(new InvoiceController({ uuid }))
  form.editor.edit({ Amount: 500, Tax: null })
  await form.onBlur('Vendor', '')
  expect(sent('PUT')).toEqual([{ uuid, Vendor: '', site_uuid: expect.any(String), updated_by: 1 }])

  demo.on('PUT ppm/v3/invoice', refusal('Locked'))
  await form.save()
  expect(sent('PUT')[1]).toMatchObject({ Amount: 500, Tax: null, Total: 500, 'Invoice No': expect.any(String) })
  expect(form.editor.unsavedKeys).toEqual(['Amount', 'Tax'])
})

test('the total counts what a colleague has added meanwhile, and nothing stays unsaved', async () => {
  await atSite('admin')
  const stored = demo.site.graph.all('INVOICE')[0]!
  const form = await started(new InvoiceController({ uuid: stored.uuid }))
  Object.assign(stored, { Amount: 1000, Tax: 180, 'Other Charges': null, Total: 1180 })
  form.editor.edit({ Amount: 2000 })
  await form.save()
  expect([sent('PUT')[0]!.Total, form.values.Total, form.editor.unsavedKeys]).toEqual([2180, 2180, []])
})
