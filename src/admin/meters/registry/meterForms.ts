import { addChoiceIfMissing } from '@/admin/blocks/labels'
import { getYMD } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { parseNumber, type FieldsOf } from '@/common/ui/inputs/fields'
import { getUnitLevelChoices } from '@/common/ui/inputs/unitChoice'
import { METER_TYPE_FIELD, type Meter } from '../meterRecord'
import type { MeterSite } from './sites'

/** A meter that is added or edited. For a replacement, the form also has the last values of the old meter. */
export interface MeterForm extends Partial<Meter> {
  old_meter_id?: number
  meter_changed_date?: string
  grid_end?: number
  dg_end?: number
  ahu_end?: number
}

export const toMeterForm = (meter: Meter): MeterForm => ({
  ...meter,
  grid_start: parseNumber(meter.grid_start),
  dg_start: parseNumber(meter.dg_start),
  ahu_start: parseNumber(meter.ahu_start),
  reading_start_date: getYMD(meter.reading_start_date),
  data: meter.data || {},
})

const toSiteChoice = ({ site_code, site_name, service }: MeterSite) => ({
  value: site_code,
  label: [site_code, site_name, service].filter(Boolean).join(' - '),
})

const createDateField = (label: string, required: string) => ({ type: 'date', label, required, max: today() }) as const

export const createMeterFields = (sites: readonly MeterSite[], editedMeter?: Meter): FieldsOf<MeterForm> => ({
  unit_no: {
    type: 'search',
    label: LANG.UNIT_NO,
    required: LANG.METER_NEEDS_UNIT,
    disabled: Boolean(editedMeter),
    choices: getUnitLevelChoices('unit'),
  },
  METER_NO_TYPE: { ...METER_TYPE_FIELD, disabled: Boolean(editedMeter) },
  meter_no: { type: 'text', label: LANG.METER_NO, maxlength: 100 },
  site_code: {
    type: 'choice',
    label: LANG.SITE_CODE,
    choices: addChoiceIfMissing(sites.map(toSiteChoice), editedMeter?.site_code),
  },
  tp_uid: { type: 'text', label: LANG.METER_ID, hint: LANG.UNIQUE_IDENTIFICATION_OF_METER },
  reading_start_date: createDateField(LANG.READING_START_DATE, LANG.READING_START_DATE_IS_REQUIRED),
  grid_start: { type: 'amount', label: LANG.GRID_START },
  dg_start: { type: 'amount', label: LANG.DG_START },
  ahu_start: { type: 'amount', label: LANG.AHU_START_READING },
})

export const BOTH_DATES_REQUIRED = LANG.METER_CHANGED_DATE_READING_START_DATE_BOTH_ARE_REQUIRED

export const createOldMeterFields = (): FieldsOf<MeterForm> => ({
  meter_changed_date: createDateField(LANG.METER_CHANGE_DATE, BOTH_DATES_REQUIRED),
  grid_end: { type: 'amount', label: LANG.OLD_METER_END_GRID },
  dg_end: { type: 'amount', label: LANG.OLD_METER_END_DG },
  ahu_end: { type: 'amount', label: LANG.AHU_END_READING },
})

export const createNewMeterFields = (): FieldsOf<MeterForm> => ({
  meter_no: { type: 'text', label: LANG.NEW_METER_NO, maxlength: 100 },
  reading_start_date: createDateField(LANG.READING_START_DATE, BOTH_DATES_REQUIRED),
  grid_start: { type: 'amount', label: LANG.NEW_METER_START_GRID },
  dg_start: { type: 'amount', label: LANG.NEW_METER_START_DG },
  ahu_start: { type: 'amount', label: LANG.AHU_START_READING },
})
