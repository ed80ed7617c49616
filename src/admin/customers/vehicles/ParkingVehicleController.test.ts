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
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import type { AccessEditor } from './access/AccessEditor'
import { parkingSlotLocations } from './parking/slotRecord'
import { ParkingVehicleController } from './ParkingVehicleController'
import { TodaysLogController } from './vehicles/TodaysLogController'
import type { VehicleEditor } from './vehicles/VehicleEditor'

const openVehicleScreen = () => openScreen(ParkingVehicleController)
const getSentRequests = (path: string) => demo.requests.filter((call) => call.path.endsWith(path))

test.each([
  ['tower', ['A', 'not_lock'], 'getParkingVehicleForTower', { name: 'A', type: 'tower', tag_lock: '2' }],
  ['slot_no', ['P-101', 'All'], 'getParkingVehicleByVehicleNo', { name: 'P-101', type: 'slot_no' }],
  ['tower', ['ALL', 'lock'], 'getAllVehicleParking', { page_no: '1' }],
])('a search by %s for %o requests %s', async (kind, values, path, query) => {
  const { vehiclesController } = await openVehicleScreen()
  await vehiclesController.searchVehicle(kind, values)
  expect(demo.requests.at(-1)).toMatchObject({ path: `main/${path}`, query })
  expect(vehiclesController.pages.hasMore).toBe(path === 'getAllVehicleParking')
})

test('a vehicle loses its slot if it moves to another unit, and can be saved with an existing number', async () => {
  const { vehiclesController } = await openVehicleScreen()
  const [row, other] = vehiclesController.pages.rows
  void vehiclesController.openVehicleModal(row)
  const editor = getTopmostDialogProps()!.editor as VehicleEditor
  editor.form = { ...editor.form, vehicle_no: other!.vehicle_no, user_id: other!.user_id }
  await nextTick()
  await waitUntilSettled()
  expect(editor.warning).toMatch(/already exist/)
  await waitUntilSettled(await editor.save())
  expect(getSentRequests('vehicle/501')).toMatchObject([{ method: 'POST', body: { parking_id: null } }])
  expect(vehiclesController.pages.rows.map(({ user_id }) => user_id)).toEqual(Array(3).fill(other!.user_id))
})

test('a vehicle loses its slot if the field is cleared', async () => {
  const { vehiclesController } = await openVehicleScreen()
  void vehiclesController.openVehicleModal(vehiclesController.pages.rows[0])
  const editor = getTopmostDialogProps()!.editor as VehicleEditor
  editor.form = { ...editor.form, parking_id: undefined }
  await waitUntilSettled(await editor.save())
  expect(vehiclesController.pages.rows.find(({ vehicle_id }) => vehicle_id === 501)).toMatchObject({ parking_id: null })
})

test('a filter without a search text shows a warning, and sends no request', async () => {
  const { vehiclesController } = await openVehicleScreen()
  const requestCount = demo.requests.length
  await vehiclesController.searchVehicle('unit', ['', 'lock'])
  expect(getShownMessages()).toEqual([expect.stringContaining('Please enter a search text')])
  expect(demo.requests).toHaveLength(requestCount)
})

test.each<[code: string, provider?: string, setUp?: object]>([
  ['1234', 'Gate Tags'],
  ['', undefined],
  ['1234', undefined, refusal('No setup found !')],
  ['1234', undefined, {}],
])('a tag with the code "%s" is sent with the provider %s', async (secret_code, provider, setUp) => {
  const { vehiclesController, tagController } = await openVehicleScreen()
  if (setUp) demo.setReply('GET main/setup', setUp)
  void tagController.editTag(vehiclesController.pages.rows[3]!)
  await answerDialog({ rf_id: 'E2 00.77', secret_code })
  const { body } = getSentRequests('vehicle/504')[0]!
  expect([body.rf_id, body.provider]).toEqual(['E20077', provider])
})

test.each([
  ['E2004100', 'demo0'],
  ['E20077', ''],
])('if no code is entered, the tag %s is saved with the code "%s"', async (rf_id, secret_code) => {
  const { vehiclesController, tagController } = await openVehicleScreen()
  void tagController.editTag(vehiclesController.pages.rows[0]!)
  await answerDialog({ ...createForm(getTopmostDialogProps()!.fields as Fields), rf_id })
  expect(getSentRequests('vehicle/501')).toMatchObject([{ body: { rf_id, secret_code } }])
})

test('the log is reloaded eleven times after a simulated entry, but not after a refused one', async () => {
  await openVehicleScreen()
  const [tagged, untagged] = [
    await startController(new TodaysLogController(501)),
    await startController(new TodaysLogController(504)),
  ]
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  await Promise.all([tagged.mimicEntry(), untagged.mimicEntry()])
  await waitUntilSettled(await vi.advanceTimersByTimeAsync(60_000))
  expect(getSentRequests('vehicle/logs')).toHaveLength(2 + 11)
  expect(tagged.isPolling).toBe(false)
})

test("a save keeps a colleague's changes to the vehicle and to the slot", async () => {
  const screen = await openVehicleScreen()
  const { vehiclesController, parkingController } = screen
  const [first] = vehiclesController.pages.rows
  void vehiclesController.openVehicleModal(first)
  const editor = getTopmostDialogProps()!.editor as VehicleEditor
  editor.form = { ...editor.form, vehicle_type: 'Other' }
  await DataService.postRequest('vehicletagautolock/501', { ...first, tag_lock: 1 })
  await waitUntilSettled(await editor.save())
  expect(demo.getBodies('POST main/vehicle/:id')).toMatchObject([
    { vehicle_id: 501, vehicle_type: 'Other', tag_lock: 1 },
  ])
  closeDialogs()

  await waitUntilSettled(screen.changeTab('parking'))
  const slot = parkingController.parkData.table.rows.find(({ user_id }) => user_id)!
  void parkingController.openParkingModal(slot)
  const fields = createForm(getTopmostDialogProps()!.fields as Fields)
  await DataService.postRequest(`removeunitfromparking/${slot.id}`)
  await answerDialog({ ...fields, level: 'Level2' })
  expect(demo.getBodies('POST main/parking/:id')).toMatchObject([{ id: slot.id, level: 'Level2' }])
  expect(parkingController.parkData.table.rows.find(({ id }) => id === slot.id)!.user_id).toBeFalsy()
})

const { postRequest } = DataService

/** Each action concerns a listed record that a colleague changes before the request is sent. */
const ACTIONS_ON_OLD_RECORD: Record<string, (screen: ParkingVehicleController) => Promise<unknown>> = {
  "a unit's slot": async (screen) => {
    await waitUntilSettled(screen.changeTab('parking'))
    const slot = screen.parkingController.parkData.rows.find(({ user_id }) => user_id)!
    void screen.parkingController.confirmRemoveUnitFromParking(slot)
    await postRequest(`parking/${slot.id}`, { ...slot, user_id: 150 })
  },
  "a vehicle's slot": async ({ vehiclesController }) => {
    const row = vehiclesController.pages.rows[0]!
    void vehiclesController.removeConfirmParking(row)
    await postRequest('vehicle/501', { ...row, parking_id: 48 })
  },
  'a vehicle that waits for approval': async ({ vehiclesController }) => {
    await vehiclesController.showList('pending')
    const row = vehiclesController.pages.rows[0]!
    void vehiclesController.confirmApproval(row)
    await postRequest(`vehicle/${row.vehicle_id}`, { ...row, vehicle_no: 'MH12ZZ9999' })
  },
  "a tag's lock": async ({ vehiclesController, tagController }) => {
    const row = vehiclesController.pages.rows[0]!
    void tagController.openLockDialog(row)
    await postRequest('vehicle/501', { ...row, rf_id: 'NEW' })
  },
  "a tag's code": async ({ vehiclesController, tagController }) => {
    const row = vehiclesController.pages.rows[0]!
    void tagController.editTag(row)
    await postRequest('vehicle/501', { ...row, rf_id: 'NEW' })
  },
  'a card': async (screen) => {
    await waitUntilSettled(screen.changeTab('access'))
    const card = screen.accessController.pages.rows[0]!
    await postRequest(`accesscontrol/${card.id}`, { ...card, card_no: 'NEW' })
    return screen.accessController.setVehicleAccess(card)
  },
}

test.each(Object.entries(ACTIONS_ON_OLD_RECORD))(
  '%s is not changed if a colleague has replaced it meanwhile',
  async (_, startAction) => {
    expectLogged(/in the meantime/)
    await startAction(await openVehicleScreen())
    const form = getTopmostDialogProps()?.fields as Fields | undefined
    if (getTopmostDialogProps()) await answerDialog(createForm(form ?? {}))
    expect(demo.requests.filter(({ method }) => method !== 'GET')).toHaveLength(1)
    expect(getShownMessages()).toEqual([`error: ${LANG.RECORD_HAS_CHANGED}`])
  },
)

test('a tag can be unlocked even if the response to its lock was lost and the filter now hides it', async () => {
  expectLogged(/vehicletagautolock/)
  const { vehiclesController, tagController } = await openVehicleScreen()
  await vehiclesController.searchVehicle('tower', ['A', 'not_lock'])
  void tagController.openLockDialog(vehiclesController.pages.rows[0]!)
  demo.setReply('POST main/vehicletagautolock/:id', (_, usual) => (usual(), NO_REPLY))
  await answerDialog({ locked: true, silent: false })
  await answerDialog({ locked: false, silent: false })
  expect(demo.getBodies('POST main/vehicletagautolock/:id')).toMatchObject([{ tag_lock: 1 }, { tag_lock: 0 }])
})

test('if renaming a location in its slots fails, the next attempt still sends the old name', async () => {
  const { locationsController } = await openVehicleScreen()
  demo.setReply('PUT main/society/:society/parking/bulkupdate', refusal('Busy.'))
  void locationsController.updateSlotLocation(parkingSlotLocations.rows[0]!)
  await answerDialog({ name: 'Ramp' })
  expect(getShownMessages()).toContain('error: Busy.')
  await answerDialog({ name: 'Ramp' })
  const change = { name: 'slot_location', old_value: 'North Ramp', new_value: 'Ramp' }
  expect(getSentRequests('bulkupdate').map(({ body }) => body)).toEqual([change, change])
})

test('access records keep their filter on the next page, and free tags are counted if one page contains them', async () => {
  const { accessController } = await openVehicleScreen()
  accessController.filter = { device_id: 2 }
  await accessController.searchAccessData()
  await accessController.pages.goToPage(2)
  expect(demo.requests.at(-1)!.query).toMatchObject({ device_id: '2', page_no: '2' })
  expect(accessController.availableRfid).toBeUndefined()
  await accessController.searchAvailableTag()
  expect([accessController.availableRfid, getSentRequests('availabletag').length]).toEqual([undefined, 1])
  demo.setReply('GET main/availabletag', success([{ id: 1, card_no: '7' }]))
  await accessController.searchAvailableTag()
  expect(accessController.availableRfid).toBe(1)
})

test('an access record is saved with its vehicle and the controller of its device, and a door needs a unit', async () => {
  const screen = await openVehicleScreen()
  await waitUntilSettled(screen.changeTab('access'))
  const row = screen.accessController.pages.rows[0]!
  void screen.accessController.addAccessRecord(row)
  const editor = await waitUntilSettled(getTopmostDialogProps()!.editor as AccessEditor)
  await editor.save()
  expect(getSentRequests('accesscontrol/1')[0]!.body).toMatchObject({
    vehicle_no: row.door_name,
    controller_id: '423001',
  })
  editor.form = { ...editor.form, vehicle_no: undefined }
  await editor.save()
  expect(getSentRequests('accesscontrol/1')[1]!.body).toMatchObject({ vehicle_no: null, door_name: null })
  editor.form = { card_no: '1', type: 'DOOR' }
  expect(await editor.save()).toBe(false)
})
