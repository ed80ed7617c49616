import { formatDate, parseServerTime } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import type { Fact } from '@/common/ui/fact'
import type { Meter } from './meterRecord'
import { getDateTime, formatReading } from './readingRecord'

export const getMeterStartFacts = (meter: Meter): Fact[] => [
  [LANG.METER_NO, meter.meter_no],
  [LANG.GRID_START, formatReading(meter.grid_start)],
  [LANG.DG_START, formatReading(meter.dg_start)],
  [LANG.READING_START_DATE, formatDate(meter.reading_start_date)],
]

export const getMeterFacts = (meter: Meter): Fact[] => [
  [LANG.UNIT_NO, meter.unit_no],
  ...getMeterStartFacts(meter),
  [LANG.UPDATED_DATE, formatDate(parseServerTime(meter.updated_at))],
  [LANG.METER_ID, meter.tp_uid],
  [LANG.SITE_CODE, meter.site_code],
]

export const getRegisterFacts = (meter: Meter): Fact[] => [
  [LANG.READINE_DATE, getDateTime(meter.date_time)],
  [LANG.GRID_KHE, formatReading(meter.grid)],
  [LANG.DG_KWHDG, formatReading(meter.dg)],
  [LANG.GRID_KCAH, formatReading(meter.grid_kvah)],
  [LANG.DG_KVAHDG, formatReading(meter.dg_kvah)],
  [LANG.GRID_ON, meter.grid_on],
]
