// What the meter service is sent when a meter is set up or exchanged.
import { formatToMinute } from '@/common/format/dates'
import type { Entry, MeterConfig, MeterSettings } from './logBook'

const FIRST_READING_DAY = '2021-01-01'

/** The opening readings and their date stay: a meter change has set them, and consumption is counted from them. */
export const configRecord = (stored: MeterConfig, data: MeterSettings, object: { _ID: number; uuid: string }) => ({
  ...stored,
  data,
  unit_no: data.unit_no || object._ID,
  meter_no: object.uuid,
  resource_id: object._ID,
  reading_start_date: stored.reading_start_date || FIRST_READING_DAY,
  dg_start: stored.dg_start ?? 0,
  grid_start: stored.grid_start ?? 0,
})

/** On which the old meter ends. */
export const lastReadings = (latest?: Entry) => ({
  old_meter_dg_end: Number(latest?.dg) || 0,
  old_meter_grid_end: Number(latest?.grid) || 0,
})

export type MeterChange = ReturnType<typeof newMeterChange>

export const newMeterChange = ({ id, unit_no, meter_no }: MeterConfig, latest?: Entry) => ({
  meter_changed_date: formatToMinute(new Date()),
  reading_start_date: formatToMinute(new Date()),
  meter_no,
  ...lastReadings(latest),
  dg_start: 0,
  grid_start: 0,
  unit_no,
  old_meter_id: id,
  ignore_duplicate: true,
})
