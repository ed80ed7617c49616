import { withQuery } from '@/common/http/address'
import { CONTEXT } from './context'
import { deleteCall, get, post, put, serviceAt } from './maintenanceService'
import { only } from './shapes'

/** The IoT service knows texts only. */
export type Reading = Record<string, string>

/** Of a log book: its four paths, and the key under which a read answers its entries. */
export interface LogConfig {
  type: string
  api: Record<'get' | 'post' | 'put' | 'delete', string>
}

/** A device is an asset, by its `_ID`. */
type OfDevice = { device: number }
type Entry = OfDevice & { data: object }
type LogCall = Entry & { conf: LogConfig }

/** The IoT service may say true where the others say "success". */
export const isIotSuccess = ({ status }: { status?: string | boolean }) => status === 'success' || status === true

export const convertStrings = (record: object): Reading =>
  Object.fromEntries(Object.entries(record).map(([key, value]) => [key, String(value ?? '')]))

const getAddData = (device: number) => ({ ...CONTEXT.site(), device, ...CONTEXT.created_by() })

const stamped = ({ device, data }: Entry) => convertStrings({ ...getAddData(device), ...data })
const unstamped = ({ data }: Entry) => convertStrings(data)

const ofDevice = (path: string, query: Record<string, string | number>) =>
  withQuery(`v1/${path}`, { ...CONTEXT.site(), ...query })

const logPath =
  (kind: keyof LogConfig['api']) =>
  ({ conf, device }: LogCall) =>
    ofDevice(conf.api[kind], { device })

const iotService = serviceAt('IOT_SERVER_URL')

// prettier-ignore
export const IotService = iotService({
  getAssetReadings: get<{ efficiency?: Reading[] }, OfDevice>('v1/readings?limit=10', 'site'),
  addAssetReading: post<unknown, Entry>('v1/reading', stamped),
  updateAssetReading: put<unknown, Entry>('v1/reading', stamped),
  deleteReading: deleteCall<unknown, OfDevice & { _ID: string }>(({ _ID, device }) => ofDevice('reading', { _ID, device }), only()),

  /** Here `data` is the filter. */
  getLogs: get<Record<string, Reading[]>, LogCall>(logPath('get'), unstamped),
  addLog: post<unknown, LogCall>(logPath('post'), unstamped),
  updateLog: put<unknown, LogCall>(logPath('put'), stamped),
  deleteLog: deleteCall<unknown, LogCall>(logPath('delete'), stamped),
})
