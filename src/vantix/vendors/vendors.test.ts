import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import {
  answerDialog,
  demo,
  waitUntilSettled,
  getTopmostDialogProps,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import type { ChoiceOptions } from '@/common/ui/dialogs/choose'
import { signInOnSite } from '../api/testing/signInOnSite'
import type { Asset, Vendor } from '../records/asset'
import { AddVendorController } from './AddVendorController'
import { AssociateVendorController } from './AssociateVendorController'
import { proposeCopyName, findUnusedName } from '../forms/copyName'
import { ChosenColumns } from '../viewer/ChosenColumns'
import { VendorMultiViewController } from './VendorMultiViewController'

const getVendor = (name: string) => ({ ...demo.site.graph.getByName('VENDOR', name) }) as Vendor
const getNames = (vendors: readonly Vendor[]) => vendors.map(({ Name }) => Name)

function openFirePumpVendors() {
  signInOnSite('admin')
  const formData = { ...demo.site.graph.getByName('ASSET', 'Fire pump') } as Asset
  return startController(new AssociateVendorController({ formData }))
}

test.each([
  ['Pump Care', [], 'Pump Care COPY'],
  ['Pump Care', ['Pump Care COPY', 'Pump Care COPY 1'], 'Pump Care COPY 2'],
  ['Pump Care COPY', [], 'Pump Care COPY 1'],
  ['Pump Care COPY 3rd', [], 'Pump Care COPY 4'],
  ['Pump Care COPY east', [], 'Pump Care COPY east 1'],
])('a copy of "%s", when the names %j are used, is called "%s"', (source, taken, name) => {
  expect(findUnusedName(proposeCopyName(source), taken)).toBe(name)
})

test('a copy requires a source, and contains its values but not its uuid and number', async () => {
  signInOnSite('admin')
  const form = await startController(new AddVendorController())
  Object.assign(form, { isCopy: true, name: 'Gatewatch Systems' })
  expect(await form.addVendor()).toBeUndefined()
  expect(getShownMessages()).toEqual(['warning: Please select the vendor to copy.'])

  const source = getVendor('Clearbrook Water Care')
  form.pickSourceAndProposeName(source)
  await form.addVendor()
  const { site_uuid, Email } = source
  expect(demo.getBodies('POST ppm/v3/vendor')).toEqual([
    { Name: 'Gatewatch Systems 1', Email, site_uuid, site_id: site_uuid, created_by: 1 },
  ])
})

test('the vendor that was picked last is copied, but only while the search still shows it', async () => {
  signInOnSite('admin')
  const form = await startController(new AddVendorController())
  form.isCopy = true
  form.pickSourceAndProposeName(getVendor('Aquaforce Pumps'))
  form.pickSourceAndProposeName(getVendor('Clearbrook Water Care'))
  expect(form.name).toBe('Clearbrook Water Care COPY')
  form.existingVendors.search = 'aqua'
  expect([await form.addVendor(), getShownMessages()]).toEqual([
    undefined,
    ['warning: Please select the vendor to copy.'],
  ])
})

test('the list loads twenty vendors at a time, searches all of them, and keeps a vendor whose deletion was refused', async () => {
  signInOnSite('admin')
  const first = getVendor('Aquaforce Pumps')
  for (let n = 0; n < 20; n++) demo.site.graph.add('VENDOR', first.site_uuid!, { Name: `Trader ${n}` })
  const list = await startController(new VendorMultiViewController())
  expect([list.pages.rows.length, list.pages.hasMore]).toEqual([20, true])

  list.searchText = 'aqua'
  await list.search()
  expect([getNames(list.pages.rows), list.pages.hasMore]).toEqual([[first.Name], false])

  demo.setReply('DELETE ppm/v3/vendor', refusal('No.'))
  void list.deleteVendor(first)
  await answerDialog({})
  expect(getNames(list.pages.rows)).toEqual([first.Name])
})

test('the chosen columns are stored, other preferences are kept, and an empty choice shows the default column', () => {
  localStorage.setItem('user_preferences', '{"other":1}')
  const columns = new ChosenColumns('vendor_table', () => [getVendor('Clearbrook Water Care')])
  expect(columns.availableColumns).toEqual(['Name', 'Email', 'uuid'])
  columns.toggleAndStoreColumn('Email')
  columns.toggleAndStoreColumn('Name')
  expect(localStorage.getItem('user_preferences')).toBe('{"other":1,"vendor_table":["Email"]}')
  expect(new ChosenColumns('vendor_table', () => []).shownColumns).toEqual(['Email'])
  localStorage.setItem('user_preferences', '{"vendor_table":[]}')
  expect(new ChosenColumns('vendor_table', () => []).shownColumns).toEqual(['Name'])
})

test("the vendors of another site can't be changed, in the list or in an asset", async () => {
  demo.setReply('GET ppm/v3/sitesettings', { vendor_ref_site_id: 27 })
  const tab = await openFirePumpVendors()
  const list = await startController(new VendorMultiViewController())
  for (const { rights } of [tab, list])
    expect(rights.vendorRights).toEqual({ read: true, create: false, update: false, delete: false })
})

test('the picker of an asset offers only vendors that are not linked yet, and the list shows only accepted changes', async () => {
  const tab = await openFirePumpVendors()
  void tab.associateVendor()
  await waitUntilSettled()
  const search = getTopmostDialogProps()!.list as Exclude<ChoiceOptions<Vendor>['list'], readonly Vendor[] | undefined>
  expect(getNames(await search('pumps'))).toEqual([])
  await answerDialog((await search('voltara'))[0])
  expect(getNames(tab.linkedVendors.rows)).toEqual(['Aquaforce Pumps', 'Voltara Power'])

  const restoreReply = demo.setReply('POST ppm/v3/vendor/dissociate/asset', refusal('No.'))
  await tab.dissociateVendor(tab.linkedVendors.rows[0]!)
  expect(tab.linkedVendors.rows).toHaveLength(2)
  restoreReply()
  await tab.dissociateVendor(tab.linkedVendors.rows[0]!)
  await tab.linkedVendors.reload()
  expect(getNames(tab.linkedVendors.rows)).toEqual(['Voltara Power'])
})
