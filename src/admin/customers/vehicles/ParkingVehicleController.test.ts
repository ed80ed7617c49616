import { NO_REPLY } from '@demo/createDemoSite'
import { refusal, success } from '@demo/core/route'
import { expect, onTestFinished, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { closeDialogs } from '@/common/ui/dialogs/openDialog'
import { createForm, type Fields } from '@/common/ui/inputs/fields'
import { openScreen } from '@/admin/testing/openScreen'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  started,
  told,
} from '@/common/testing/harness'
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
  const editor = getTopmostDialogProps()!.editor as VehicleEditor
  editor.form = { ...editor.form, vehicle_no: other!.vehicle_no, user_id: other!.user_id }
  await nextTick()
  await waitUntilSettled()
  expect(editor.warning).toMatch(/already exist/)
  await waitUntilSettled(await editor.save())
  expect(sent('vehicle/501')).toMatchObject([{ method: 'POST', body: { parking_id: null } }])
  expect(vehicles.pages.rows.map(({ user_id }) => user_id)).toEqual(Array(3).fill(other!.user_id))
})

test('a vehicle whose slot is emptied gives it up', async () => {
  const { vehicles } = await open()
  void vehicles.openVehicleModal(vehicles.pages.rows[0])
  const editor = getTopmostDialogProps()!.editor as VehicleEditor
  editor.form = { ...editor.form, parking_id: undefined }
  await waitUntilSettled(await editor.save())
  expect(vehicles.pages.rows.find(({ vehicle_id }) => vehicle_id === 501)).toMatchObject({ parking_id: null })
})

test('a filter alone asks what to search for, and leaves the list', async () => {
  const { vehicles } = await open()
  const before = demo.requests.length
  await vehicles.searchVehicle('unit', ['', 'lock'])
  expect(told()).toEqual([expect.stringContaining('Enter what to search for')])
  expect(demo.requests).toHaveLength(before)
})

test.each<[code: string, provider?: string, setUp?: object]>([
  ['1234', 'Gate Tags'],
  ['', undefined],
  ['1234', undefined, refusal('No setup found !')],
  ['1234', undefined, {}],
])('a tag with the code "%s" names the provider %s', async (secret_code, provider, setUp) => {
  const { vehicles, tags } = await open()
  if (setUp) demo.on('GET main/setup', setUp)
  void tags.editTag(vehicles.pages.rows[3]!)
  await answerDialog({ rf_id: 'E2 00.77', secret_code })
  const { body } = sent('vehicle/504')[0]!
  expect([body.rf_id, body.provider]).toEqual(['E20077', provider])
})

test.each([
  ['E2004100', 'demo0'],
  ['E20077', ''],
])('saved without a code, the tag %s has the code "%s"', async (rf_id, secret_code) => {
  const { vehicles, tags } = await open()
  void tags.editTag(vehicles.pages.rows[0]!)
  await answerDialog({ ...createForm(getTopmostDialogProps()!.fields as Fields), rf_id })
  expect(sent('vehicle/501')).toMatchObject([{ body: { rf_id, secret_code } }])
})

test('the log is read eleven times after a simulated entry, and never after a refused one', async () => {
  await open()
  const [tagged, untagged] = [await started(new TodaysLogController(501)), await started(new TodaysLogController(504))]
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  await Promise.all([tagged.mimicEntry(), untagged.mimicEntry()])
  await waitUntilSettled(await vi.advanceTimersByTimeAsync(60_000))
  expect(sent('vehicle/logs')).toHaveLength(2 + 11)
  expect(tagged.isWatching).toBe(false)
})

test('a vehicle and its slot keep what a colleague has changed since they were listed', async () => {
  const screen = await open()
  const { vehicles, parking } = screen
  const [first] = vehicles.pages.rows
  void vehicles.openVehicleModal(first)
  const editor = getTopmostDialogProps()!.editor as VehicleEditor
  editor.form = { ...editor.form, vehicle_type: 'Other' }
  await DataService.postRequest('vehicletagautolock/501', { ...first, tag_lock: 1 })
  await waitUntilSettled(await editor.save())
  expect(demo.bodies('POST main/vehicle/:id')).toMatchObject([{ vehicle_id: 501, vehicle_type: 'Other', tag_lock: 1 }])
  closeDialogs()

  await waitUntilSettled(screen.show('parking'))
  const slot = parking.parkData.table.rows.find(({ user_id }) => user_id)!
  void parking.openParkingModal(slot)
  const fields = createForm(getTopmostDialogProps()!.fields as Fields)
  await DataService.postRequest(`removeunitfromparking/${slot.id}`)
  await answerDialog({ ...fields, level: 'Level2' })
  expect(demo.bodies('POST main/parking/:id')).toMatchObject([{ id: slot.id, level: 'Level2' }])
  expect(parking.parkData.table.rows.find(({ id }) => id === slot.id)!.user_id).toBeFalsy()
})

const { postRequest } = DataService

/** What the lists show, what a colleague puts in its place, and what is then done to the old one. */
const REPLACED: Record<string, (screen: ParkingVehicleController) => Promise<unknown>> = {
  "a unit's slot": async (screen) => {
    await waitUntilSettled(screen.show('parking'))
    const slot = screen.parking.parkData.rows.find(({ user_id }) => user_id)!
    void screen.parking.confirmRemoveUnitFromParking(slot)
    await postRequest(`parking/${slot.id}`, { ...slot, user_id: 150 })
  },
  "a vehicle's slot": async ({ vehicles }) => {
    const row = vehicles.pages.rows[0]!
    void vehicles.removeConfirmParking(row)
    await postRequest('vehicle/501', { ...row, parking_id: 48 })
  },
  'a vehicle that waits': async ({ vehicles }) => {
    await vehicles.show('pending')
    const row = vehicles.pages.rows[0]!
    void vehicles.confirmApproval(row)
    await postRequest(`vehicle/${row.vehicle_id}`, { ...row, vehicle_no: 'MH12ZZ9999' })
  },
  "a tag's lock": async ({ vehicles, tags }) => {
    const row = vehicles.pages.rows[0]!
    void tags.editLock(row)
    await postRequest('vehicle/501', { ...row, rf_id: 'NEW' })
  },
  "a tag's code": async ({ vehicles, tags }) => {
    const row = vehicles.pages.rows[0]!
    void tags.editTag(row)
    await postRequest('vehicle/501', { ...row, rf_id: 'NEW' })
  },
  'a card': async (screen) => {
    await waitUntilSettled(screen.show('access'))
    const card = screen.access.pages.rows[0]!
    await postRequest(`accesscontrol/${card.id}`, { ...card, card_no: 'NEW' })
    return screen.access.setVehicleAccess(card)
  },
}

test.each(Object.entries(REPLACED))('%s that was replaced since it was listed is left alone', async (_, act) => {
  expectLogged(/in the meantime/)
  await act(await open())
  const form = getTopmostDialogProps()?.fields as Fields | undefined
  if (getTopmostDialogProps()) await answerDialog(createForm(form ?? {}))
  expect(demo.requests.filter(({ method }) => method !== 'GET')).toHaveLength(1)
  expect(told()).toEqual([`error: ${LANG.RECORD_HAS_CHANGED}`])
})

test('a tag can be unlocked after its lock, of which no answer came, took it out of the filter', async () => {
  expectLogged(/vehicletagautolock/)
  const { vehicles, tags } = await open()
  await vehicles.searchVehicle('tower', ['A', 'not_lock'])
  void tags.editLock(vehicles.pages.rows[0]!)
  demo.on('POST main/vehicletagautolock/:id', (_, usual) => (usual(), NO_REPLY))
  await answerDialog({ locked: true, silent: false })
  await answerDialog({ locked: false, silent: false })
  expect(demo.bodies('POST main/vehicletagautolock/:id')).toMatchObject([{ tag_lock: 1 }, { tag_lock: 0 }])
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

test('access records keep their filter from page to page, and free tags are counted where one page holds them', async () => {
  const { access } = await open()
  access.filter = { device_id: 2 }
  await access.searchAccessData()
  await access.pages.goTo(2)
  expect(demo.requests.at(-1)!.query).toMatchObject({ device_id: '2', page_no: '2' })
  expect(access.availableRfid).toBeUndefined()
  await access.searchAvailableTag()
  expect([access.availableRfid, sent('availabletag').length]).toEqual([undefined, 1])
  demo.on('GET main/availabletag', success([{ id: 1, card_no: '7' }]))
  await access.searchAvailableTag()
  expect(access.availableRfid).toBe(1)
})

test("an access record finds its vehicle and its device's controller; a door needs a unit", async () => {
  const screen = await open()
  await waitUntilSettled(screen.show('access'))
  const row = screen.access.pages.rows[0]!
  void screen.access.addAccessRecord(row)
  const editor = await waitUntilSettled(getTopmostDialogProps()!.editor as AccessEditor)
  await editor.save()
  expect(sent('accesscontrol/1')[0]!.body).toMatchObject({ vehicle_no: row.door_name, controller_id: '423001' })
  editor.form = { ...editor.form, vehicle_no: undefined }
  await editor.save()
  expect(sent('accesscontrol/1')[1]!.body).toMatchObject({ vehicle_no: null, door_name: null })
  editor.form = { card_no: '1', type: 'DOOR' }
  expect(await editor.save()).toBe(false)
})
