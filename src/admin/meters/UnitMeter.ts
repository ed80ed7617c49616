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
  /** A key of the meter's `m_status`. Default: the whole meter. */
  phase?: string
}

type Addressed = Pick<Meter, 'unit_no' | 'METER_NO_TYPE' | 'society_id'>

/** The demonstration calls go to this society, whoever is signed in. */
const DEMO_SOCIETY = 2

export const isDemoSociety = () => Number(getSignedInUser().societyId) === DEMO_SOCIETY

function pathOf({ unit_no, METER_NO_TYPE, society_id }: Addressed, call: string, query?: Query): string {
  const unit = encodedPath`v1/society/${society_id ?? getSignedInUser().societyId}/unit/${unit_no}/`
  return withQuery(unit + call, { METER_NO_TYPE, ...query })
}

const get =
  <T>(call: string) =>
  (meter: MeterKey, query?: Query) =>
    DataService.getMeterRequest<ApiReply<T>>(pathOf(meter, call, query))

/** Where a unit has none, the service may answer a success without contents. */
const getOne = <T>(call: string) => {
  const request = get<T>(call)
  return async (meter: MeterKey): Promise<ApiReply<T>> => {
    const reply = await request(meter)
    return isSuccess(reply) && meansNoData(reply) ? { status: 'error', message: LANG.NO_RECORD_FOUND } : reply
  }
}

const post = (call: string) => (meter: MeterKey, body?: object) =>
  DataService.postMeterRequest(pathOf(meter, call), body)

/** The calls about one meter of a unit. Each names the meter's type only when its key has one. */
export const UnitMeter = {
  meter: getOne<Partial<Meter>>('meter'),
  add: post('addmeter'),
  update: post('updatemeter'),
  change: post('changemeter'),
  changes: get<object[]>('changedmeters'),
  deletedChanges: get<object[]>('meterhistory/deleted'),

  lastReading: getOne<MeterReading>('reading'),
  liveReading: getOne<MeterReading>('livereading'),
  readings: get<MeterReading[]>('readings'),
  consumption: get<Partial<MeterReading>[]>('consumption'),
  addReading: post('addreading'),
  deleteReading: post('deletereading'),

  status: get<MeterStatus>('meterstatus'),

  /** Cuts or restores the unit's power. The reply only says that the vendor was asked. */
  switch(meter: Addressed, action: SwitchAction, { remarks = '', force, phase }: SwitchOptions = {}) {
    const path = pathOf(meter, action === 'START' ? 'startmeter' : 'stopmeter', { force, phase })
    return DataService.postMeterRequest(path, { requested_by: getSignedInUser().id, remarks })
  },

  /** Offer it only where `hasDemoMeters`. The resident's screens use the second pair of names. */
  switchDemo: (meter: MeterKey, call: 'demostartmeter' | 'demostopmeter' | 'startmeterdemo' | 'stopmeterdemo') =>
    DataService.getMeterRequest(pathOf({ ...meter, society_id: DEMO_SOCIETY }, call)),
}
