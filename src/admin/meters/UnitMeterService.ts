import { encodedPath, withQuery, type Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, meansNoData, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getSignedInUser } from '@/common/session/session'
import type { Meter, MeterKey, MeterStatus } from './meterRecord'
import type { MeterReading } from './readingRecord'

export type SwitchAction = 'START' | 'STOP'

export interface SwitchOptions {
  remarks?: string
  force?: 1
  /** "A", "B" or "C". Default: the whole meter. */
  phase?: string
}

type MeterAddress = Pick<Meter, 'unit_no' | 'METER_NO_TYPE' | 'society_id'>

/** The society that has the demonstration meters. Requests for these meters always name this society. */
const DEMO_SOCIETY_ID = 2

export const isDemoSociety = () => Number(getSignedInUser().societyId) === DEMO_SOCIETY_ID

function getMeterPath({ unit_no, METER_NO_TYPE, society_id }: MeterAddress, operation: string, query?: Query): string {
  const unitPath = encodedPath`v1/society/${society_id ?? getSignedInUser().societyId}/unit/${unit_no}/`
  return withQuery(unitPath + operation, { METER_NO_TYPE, ...query })
}

const createReadFunction =
  <T>(operation: string) =>
  (meter: MeterKey, query?: Query) =>
    DataService.getMeterRequest<ApiReply<T>>(getMeterPath(meter, operation, query))

/** If there is no record, the service may report a success without data. The created function then returns an error. */
const createRecordReadFunction = <T>(operation: string) => {
  const sendRead = createReadFunction<T>(operation)
  return async (meter: MeterKey): Promise<ApiReply<T>> => {
    const reply = await sendRead(meter)
    return isSuccess(reply) && meansNoData(reply) ? { status: 'error', message: LANG.NO_RECORD_FOUND } : reply
  }
}

const createWriteFunction = (operation: string) => (meter: MeterKey, body?: object) =>
  DataService.postMeterRequest(getMeterPath(meter, operation), body)

/** Requests about one meter of a unit. A request contains the meter's type only if the given `MeterKey` contains it. */
export const UnitMeterService = {
  loadMeter: createRecordReadFunction<Partial<Meter>>('meter'),
  addMeter: createWriteFunction('addmeter'),
  updateMeter: createWriteFunction('updatemeter'),
  changeMeter: createWriteFunction('changemeter'),
  loadMeterChanges: createReadFunction<object[]>('changedmeters'),
  loadDeletedMeterChanges: createReadFunction<object[]>('meterhistory/deleted'),

  loadLastReading: createRecordReadFunction<MeterReading>('reading'),
  loadLiveReading: createRecordReadFunction<MeterReading>('livereading'),
  loadReadings: createReadFunction<MeterReading[]>('readings'),
  loadConsumption: createReadFunction<Partial<MeterReading>[]>('consumption'),
  addReading: createWriteFunction('addreading'),
  deleteReading: createWriteFunction('deletereading'),

  loadStatus: createReadFunction<MeterStatus>('meterstatus'),

  /** Cuts or restores the unit's power. A success only means that the request was passed on to the meter's vendor. */
  switchPower(meter: MeterAddress, action: SwitchAction, { remarks = '', force, phase }: SwitchOptions = {}) {
    const path = getMeterPath(meter, action === 'START' ? 'startmeter' : 'stopmeter', { force, phase })
    return DataService.postMeterRequest(path, { requested_by: getSignedInUser().id, remarks })
  },

  /** Call this only if `isDemoSociety()`. The resident's screens use the last two operations. */
  switchDemoMeter: (
    meter: MeterKey,
    operation: 'demostartmeter' | 'demostopmeter' | 'startmeterdemo' | 'stopmeterdemo',
  ) => DataService.getMeterRequest(getMeterPath({ ...meter, society_id: DEMO_SOCIETY_ID }, operation)),
}
