// The request bodies for the set-up and the exchange of a meter.
import { formatToMinute } from '@/common/format/dates'
import type { LogEntry, MeterConfig, MeterSettings } from './logBook'

const DEFAULT_START_DATE = '2021-01-01'

/**
 * After an exchange of the meter, the stored configuration contains the new meter's start date and start values. They
 * are kept, because the consumption is computed from them.
 */
export const createConfigBody = (
  storedConfig: MeterConfig,
  settings: MeterSettings,
  object: { _ID: number; uuid: string },
) => ({
  ...storedConfig,
  data: settings,
  unit_no: settings.unit_no || object._ID,
  meter_no: object.uuid,
  resource_id: object._ID,
  reading_start_date: storedConfig.reading_start_date || DEFAULT_START_DATE,
  dg_start: storedConfig.dg_start ?? 0,
  grid_start: storedConfig.grid_start ?? 0,
})

export const getOldMeterFinalReadings = (latestEntry?: LogEntry) => ({
  old_meter_dg_end: Number(latestEntry?.dg) || 0,
  old_meter_grid_end: Number(latestEntry?.grid) || 0,
})

export type MeterChange = ReturnType<typeof createMeterChange>

export const createMeterChange = ({ id, unit_no, meter_no }: MeterConfig, latestEntry?: LogEntry) => ({
  meter_changed_date: formatToMinute(new Date()),
  reading_start_date: formatToMinute(new Date()),
  meter_no,
  ...getOldMeterFinalReadings(latestEntry),
  dg_start: 0,
  grid_start: 0,
  unit_no,
  old_meter_id: id,
  ignore_duplicate: true,
})
