import { createCrudHandlers, LIST_FORMATS } from '../core/crudHandlers'
import { acceptSheetImport, type Routes } from '../core/route'
import { nthInCycle, times } from '../core/sampleHelpers'
import { lakeviewOnly } from '../core/perSite'
import { vehicles, type RecordWithId } from './records'

const devices = lakeviewOnly((): RecordWithId[] => [
  { id: 1, name: 'Main Gate', controller_id: '423001' },
  { id: 2, name: 'Clubhouse', controller_id: '423002' },
])

const doors = lakeviewOnly((): RecordWithId[] => [
  { id: 1, name: 'Entry Barrier', door_no: '1', device_id: 1 },
  { id: 2, name: 'Gym', door_no: '1', device_id: '2' },
  { id: 3, name: 'Pool', door_no: '2', device_id: 2 },
])

const cards = lakeviewOnly((site) =>
  times(26, (n): RecordWithId => {
    const { user_id, vehicle_no } = nthInCycle(vehicles(site), n)
    const accessFields =
      n % 2
        ? { type: 'DOOR', device_id: 2, door_id: 2, door_name: 'Gym' }
        : { type: 'VEHICLE', device_id: 1, door_id: 1, door_name: vehicle_no }
    return { id: n + 1, card_no: String(7_730_100 + n), user_id, active: n % 8 === 5 ? '0' : 1, ...accessFields }
  }),
)

const deviceHandlers = createCrudHandlers(devices, { name: 'device' })
const doorHandlers = createCrudHandlers(doors, { name: 'door' })
const cardHandlers = createCrudHandlers(cards, {
  name: 'access record',
  filters: { user_id: 'user_id', device_id: 'device_id', door_id: 'door_id' },
  getRefusalReason: (card, others) => others.some(({ card_no }) => card_no === card.card_no) && 'This card is in use.',
  getComputedFields: ({ active = 1, vehicle_no, door_id, door_name }, _, site) => ({
    active,
    door_name: vehicle_no ?? door_name ?? doors(site).find(({ id }) => id === door_id)?.name,
  }),
})

export const accessRoutes: Routes = {
  'GET main/device': deviceHandlers.list(),
  'PUT main/device': deviceHandlers.add,
  'POST main/device/:id': deviceHandlers.update,
  'GET main/door': doorHandlers.list(),
  'PUT main/door': doorHandlers.add,
  'POST main/door/:id': doorHandlers.update,
  'GET main/accesscontrol': cardHandlers.list(),
  'PUT main/accesscontrol': cardHandlers.add,
  'POST main/accesscontrol/:id': cardHandlers.update,
  'DELETE main/accesscontrol/:id': cardHandlers.remove,
  'POST main/enabledisableaccesscontrol': cardHandlers.update,
  'POST main/importrfidtag': acceptSheetImport(),
  // The reply is one page of the list, without the total number of rows.
  'GET main/availabletag': (call, site) => {
    const allTags = times(50, (n) => ({ card_no: String(7_730_100 + n) }))
    const freeTags = allTags.filter((tag) => cards(site).every(({ card_no }) => card_no !== tag.card_no))
    return { ...LIST_FORMATS.envelope(freeTags, call), metadata: undefined }
  },
}
