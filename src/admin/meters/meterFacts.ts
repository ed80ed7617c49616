import { formatDate, serverTime } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import type { Fact } from '@/common/ui/fact'
import type { Meter } from './meterRecord'
import { getDateTime, registerText } from './readingRecord'

export const startFacts = (meter: Meter): Fact[] => [
  [LANG.METER_NO, meter.meter_no],
  [LANG.GRID_START, registerText(meter.grid_start)],
  [LANG.DG_START, registerText(meter.dg_start)],
  [LANG.READING_START_DATE, formatDate(meter.reading_start_date)],
]

export const meterFacts = (meter: Meter): Fact[] => [
  [LANG.UNIT_NO, meter.unit_no],
  ...startFacts(meter),
  [LANG.UPDATED_DATE, formatDate(serverTime(meter.updated_at))],
  [LANG.METER_ID, meter.tp_uid],
  [LANG.SITE_CODE, meter.site_code],
]

export const registerFacts = (meter: Meter): Fact[] => [
  [LANG.READINE_DATE, getDateTime(meter.date_time)],
  [LANG.GRID_KHE, registerText(meter.grid)],
  [LANG.DG_KWHDG, registerText(meter.dg)],
  [LANG.GRID_KCAH, registerText(meter.grid_kvah)],
  [LANG.DG_KVAHDG, registerText(meter.dg_kvah)],
  [LANG.GRID_ON, meter.grid_on],
]
