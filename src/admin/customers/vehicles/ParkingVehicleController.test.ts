import { refusal } from '@demo/core/route'
import { expect, onTestFinished, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { DataService } from '@/common/http/DataService'
import { dismissDialogs } from '@/common/ui/dialogs/openDialog'
import { blankForm, type Fields } from '@/common/ui/inputs/fields'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, settled, shownDialog, started, told } from '@/common/testing/harness'
import type { AccessEditor } from './access/AccessEditor'
import { slotLocations } from './parking/slotRecord'
import { ParkingVehicleController } from './ParkingVehicleController'
import { TodaysLogController } from './vehicles/TodaysLogController'
import type { VehicleEditor } from './vehicles/VehicleEditor'

const open = () => openScreen(ParkingVehicleController)
const sent = (path: string) => demo.requests.filter((call) => call.path.endsWith(path))

test.each([
  ['tower', ['A', 'not_lock'], 'getParkingVehicleForTower', { name: 'A', type: 'tower', tag_lock: '2' }],
  ['slot_no', ['P-101', 'All'], 'getParkingVehicleByVehicleNo', { name: 'P-101', type: 'slot_no' }],
  ['tower', ['ALL', 'lock'], 'getAllVehicleParking', { page_no: '1' }],
])('a search by %s for %o asks %s', async (kind, values, path, query) => {
  const { vehicles } = await open()
  await vehicles.searchVehicle(kind, values)
  expect(demo.requests.at(-1)).toMatchObject({ path: `main/${path}`, query })
  expect(vehicles.pages.hasMore).toBe(path === 'getAllVehicleParking')
})

test('a vehicle that passes to another unit leaves its slot; a known number warns but is saved', async () => {
  const { vehicles } = await open()
  const [row, other] = vehicles.pages.rows
  void vehicles.openVehicleModal(row)
  const editor = shownDialog()!.editor as VehicleEditor
  editor.form = { ...editor.form, vehicle_no: other!.vehicle_no, user_id: other!.user_id }
  await nextTick()
  await settled()
  expect(editor.warning).toMatch(/already exist/)
  await settled(await editor.save())
  expect(sent('vehicle/501')).toMatchObject([{ method: 'POST', body: { parking_id: null } }])
  expect(vehicles.pages.rows.map(({ user_id }) => user_id)).toEqual(Array(3).fill(other!.user_id))
})

test('a vehicle whose slot is emptied gives it up', async () => {
  const { vehicles } = await open()
  void vehicles.openVehicleModal(vehicles.pages.rows[0])
  const editor = shownDialog()!.editor as VehicleEditor
  editor.form = { ...editor.form, parking_id: undefined }
  await settled(await editor.save())
  expect(vehicles.pages.rows.find(({ vehicle_id }) => vehicle_id === 501)).toMatchObject({ parking_id: null })
})

test('a filter alone asks what to search for, and leaves the list', async () => {
  const { vehicles } = await open()
  const before = demo.requests.length
  await vehicles.searchVehicle('unit', ['', 'lock'])
  expect(told()).toEqual([expect.stringContaining('Enter what to search for')])
  expect(demo.requests).toHaveLength(before)
})

test.each([
  ['1234', 'Gate Tags'],
  ['', undefined],
])('a tag with the code "%s" names the provider %s', async (secret_code, provider) => {
  const { vehicles, tags } = await open()
  void tags.editTag(vehicles.pages.rows[3]!)
  await answerDialog({ rf_id: 'E2 00.77', secret_code })
  const { body } = sent('vehicle/504')[0]!
  expect([body.rf_id, body.provider]).toEqual(['E20077', provider])
})

test('the log is read eleven times after a simulated entry, and never after a refused one', async () => {
  await open()
  const [tagged, untagged] = [await started(new TodaysLogController(501)), await started(new TodaysLogController(504))]
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  await Promise.all([tagged.mimicEntry(), untagged.mimicEntry()])
  await settled(await vi.advanceTimersByTimeAsync(60_000))
  expect(sent('vehicle/logs')).toHaveLength(2 + 11)
  expect(tagged.isWatching).toBe(false)
})

test('a vehicle, its tag, its slot and its card keep what a colleague has changed since they were listed', async () => {
  const screen = await open()
  const { vehicles, tags, parking, access } = screen
  const [first, second] = vehicles.pages.rows
  void vehicles.openVehicleModal(first)
  const editor = shownDialog()!.editor as VehicleEditor
  editor.form = { ...editor.form, vehicle_type: 'Other' }
  await DataService.postRequest('vehicletagautolock/501', { ...first, tag_lock: 1 })
  await settled(await editor.save())
  expect(demo.bodies('POST main/vehicle/:id')).toMatchObject([{ vehicle_id: 501, vehicle_type: 'Other', tag_lock: 1 }])
  dismissDialogs()

  await settled(vehicles.show('all'))
  void tags.editLock(second!)
  await DataService.postRequest(`vehicle/${second!.vehicle_id}`, { ...second, rf_id: 'NEW' })
  await answerDialog({ locked: true, silent: false })
  expect(demo.bodies('POST main/vehicletagautolock/:id')[1]).toMatchObject({ rf_id: 'NEW', tag_lock: 1 })

  await settled(screen.show('parking'))
  const slot = parking.table.rows.find(({ user_id }) => user_id)!
  void parking.openParkingModal(slot)
  const fields = blankForm(shownDialog()!.fields as Fields)
  await DataService.postRequest(`removeunitfromparking/${slot.id}`)
  await answerDialog({ ...fields, level: 'Level2' })
  expect(demo.bodies('POST main/parking/:id')).toMatchObject([{ id: slot.id, level: 'Level2' }])
  expect(parking.table.rows.find(({ id }) => id === slot.id)!.user_id).toBeFalsy()

  await settled(screen.show('access'))
  const card = access.pages.rows[0]!
  await DataService.postRequest(`accesscontrol/${card.id}`, { ...card, card_no: 'NEW' })
  await access.setVehicleAccess(card)
  expect(demo.bodies('POST main/enabledisableaccesscontrol')).toMatchObject([{ id: card.id, card_no: 'NEW' }])
})

test('a location whose slots were refused the new name is tried again with the old one', async () => {
  const { locations } = await open()
  demo.on('PUT main/society/:society/parking/bulkupdate', refusal('Busy.'))
  void locations.updateSlotLocation(slotLocations.rows[0]!)
  await answerDialog({ name: 'Ramp' })
  expect(told()).toContain('error: Busy.')
  await answerDialog({ name: 'Ramp' })
  const change = { name: 'slot_location', old_value: 'North Ramp', new_value: 'Ramp' }
  expect(sent('bulkupdate').map(({ body }) => body)).toEqual([change, change])
})

test('access records keep their filter from page to page, and free tags are counted beyond a page', async () => {
  const { access } = await open()
  access.filter = { device_id: 2 }
  await access.searchAccessData()
  await access.pages.goTo(2)
  expect(demo.requests.at(-1)!.query).toMatchObject({ device_id: '2', page_no: '2' })
  expect(access.availableRfid).toBeUndefined()
  await access.searchAvailableTag()
  expect(access.availableRfid).toBe(24)
})

test("an access record finds its vehicle and its device's controller; a door needs a unit", async () => {
  const screen = await open()
  await settled(screen.show('access'))
  const row = screen.access.pages.rows[0]!
  void screen.access.addAccessRecord(row)
  const editor = await settled(shownDialog()!.editor as AccessEditor)
  await editor.save()
  expect(sent('accesscontrol/1')[0]!.body).toMatchObject({ vehicle_no: row.door_name, controller_id: '423001' })
  editor.form = { card_no: '1', type: 'DOOR' }
  expect(await editor.save()).toBe(false)
})
