import type { FieldType } from '@/vantix/records/form'
import { success, type Routes } from '../core/route'

export const POWER_BOOK = 901
export const RUN_TIME_BOOK = 902
const WATER_BOOK = 903

const createFields = (firstId: number, ...columns: [col_name: string, name: string, type: FieldType][]) =>
  columns.map(([col_name, name, type], n) => ({ id: firstId + n, col_name, name, type, is_system: 1 }))

const METER_API = '#METER_SRV#v1/society/#SOCIETYID#/unit/#UNIT#'

const createMeterBook = (description: string, reading_type: string) => ({
  description,
  config: { unit_no: '', reading_type },
  config_api: Object.fromEntries(
    ['get', 'save', 'update'].map((call) => [call, `${METER_API}/${reading_type}/config`]),
  ),
  api: Object.fromEntries(
    Object.entries({
      get: '',
      save: '',
      get_last: '/last',
      delete: '/delete',
      change: '/change',
      export: '/export',
    }).map(([call, path]) => [call, `${METER_API}/${reading_type}/reading${path}`]),
  ),
})

export const LOG_BOOKS = [
  {
    id: POWER_BOOK,
    type: 'LOG',
    name: 'Power readings',
    fields: createFields(
      9010,
      ['grid', 'Grid', 'number'],
      ['dg', 'DG', 'number'],
      ['date_time', 'Read at', 'datetime'],
    ),
    data: createMeterBook('Grid and generator meters, read each morning.', 'power'),
  },
  {
    id: RUN_TIME_BOOK,
    type: 'LOG',
    name: 'Run time',
    fields: createFields(9020, ['Start Time', 'Start Time', 'datetime'], ['Duration', 'Duration', 'number']),
    data: { type: 'runs', api: { get: 'runs', post: 'run' } },
  },
  {
    id: WATER_BOOK,
    type: 'LOG',
    name: 'Water meter',
    fields: createFields(9030, ['grid', 'Reading', 'number'], ['date_time', 'Read at', 'datetime']),
    data: createMeterBook('In kilolitres.', 'water'),
  },
]

export const logBookRoutes: Routes = {
  'GET form/v1/society/:site/getformsbyids': ({ query }) =>
    success(LOG_BOOKS.filter(({ id }) => [query.form_ids].flat().includes(String(id)))),
}
