import { withQuery } from '@/common/http/address'
import { SITE_AND_USER_FIELDS } from './context'
import { deleteCall, get, post, put, createServiceFactory } from './createService'
import { pickFields } from './inputSteps'

/** The IoT service stores every value as text. */
export type Reading = Record<string, string>

/**
 * Where the service stores the entries of a log book. `api` contains the paths. In a reply, the entries are in the
 * field that `type` names.
 */
export interface LogConfig {
  type: string
  api: Record<'get' | 'post' | 'put' | 'delete', string>
}

/** A device is an asset. `device` is the `_ID` of the asset. */
type DeviceRef = { device: number }
type Entry = DeviceRef & { data: object }
type LogCall = Entry & { conf: LogConfig }

export const isIotSuccess = ({ status }: { status?: string | boolean }) => status === 'success' || status === true

export const convertStrings = (record: object): Reading =>
  Object.fromEntries(Object.entries(record).map(([key, value]) => [key, String(value ?? '')]))

const getAddData = (device: number) => ({
  ...SITE_AND_USER_FIELDS.site(),
  device,
  ...SITE_AND_USER_FIELDS.created_by(),
})

const toReadingWithContext = ({ device, data }: Entry) => convertStrings({ ...getAddData(device), ...data })
const toReading = ({ data }: Entry) => convertStrings(data)

const getDevicePath = (path: string, query: Record<string, string | number>) =>
  withQuery(`v1/${path}`, { ...SITE_AND_USER_FIELDS.site(), ...query })

const createLogPathGetter =
  (kind: keyof LogConfig['api']) =>
  ({ conf, device }: LogCall) =>
    getDevicePath(conf.api[kind], { device })

const createIotService = createServiceFactory('IOT_SERVER_URL')

// prettier-ignore
export const IotService = createIotService({
  getAssetReadings: get<{ efficiency?: Reading[] }, DeviceRef>('v1/readings?limit=10', 'site'),
  addAssetReading: post<unknown, Entry>('v1/reading', toReadingWithContext),
  updateAssetReading: put<unknown, Entry>('v1/reading', toReadingWithContext),
  deleteReading: deleteCall<unknown, DeviceRef & { _ID: string }>(({ _ID, device }) => getDevicePath('reading', { _ID, device }), pickFields()),

  /** In `getLogs`, `data` contains filters such as `limit`. In the other log requests, `data` is the log entry. */
  getLogs: get<Record<string, Reading[]>, LogCall>(createLogPathGetter('get'), toReading),
  addLog: post<unknown, LogCall>(createLogPathGetter('post'), toReading),
  updateLog: put<unknown, LogCall>(createLogPathGetter('put'), toReadingWithContext),
  deleteLog: deleteCall<unknown, LogCall>(createLogPathGetter('delete'), toReadingWithContext),
})
