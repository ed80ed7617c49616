import type { FieldType } from '@/vantix/records/form'
import { success, type Routes } from '../core/route'
import { DAY, stamp } from '../core/sample'

export const POWER_BOOK = 901
export const RUN_TIME_BOOK = 902

const fields = (firstId: number, ...columns: [col_name: string, name: string, type: FieldType][]) =>
  columns.map(([col_name, name, type], n) => ({ id: firstId + n, col_name, name, type, is_system: 1 }))

const METER = '#METER_SRV#v1/society/#SOCIETYID#/unit/#UNIT#'

const BOOKS = [
  {
    id: POWER_BOOK,
    type: 'LOG',
    name: 'Power readings',
    fields: fields(9010, ['grid', 'Grid', 'number'], ['dg', 'DG', 'number'], ['date_time', 'Read at', 'datetime']),
    data: {
      config: { reading_type: 'power' },
      config_api: { get: `${METER}/config` },
      api: { get_last: `${METER}/reading/last`, save: `${METER}/reading` },
    },
  },
  {
    id: RUN_TIME_BOOK,
    type: 'LOG',
    name: 'Run time',
    fields: fields(9020, ['Start Time', 'Start Time', 'datetime'], ['Duration', 'Duration', 'number']),
    data: { type: 'runs', api: { post: 'run' } },
  },
]

const LAST = { grid: 48_210, dg: 1284 }

export const logBookRoutes: Routes = {
  'GET form/v1/society/:site/getformsbyids': () => success(BOOKS),
  'GET meter/v1/society/:site/unit/:unit/config': () => success({ id: 1, unit_no: 'DG-1', data: {} }),
  'GET meter/v1/society/:site/unit/:unit/reading/last': () => success({ ...LAST, date_time: stamp(-7 * DAY) }),
  'POST meter/v1/society/:site/unit/:unit/reading': ({ body }) =>
    body.grid >= LAST.grid && body.dg >= LAST.dg
      ? success(body, 'Reading added.')
      : { status: 'error', metadata: { msg: 'A reading cannot be lower than the one before.' } },
  'POST iot/iot1/v1/run': () => ({ status: true }),
}
