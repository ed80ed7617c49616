import { isSameId } from '@/common/format/lookupMaps'
import type { Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { meterType } from '@/common/society/fixedTables'
import { globalCons } from '@/common/society/globalCons'
import { parseJsonFields } from '@/common/society/jsonFields'
import { isFlagSet } from '@/common/society/records'
import type { Tone } from '@/common/toast'

export interface MeterKey {
  unit_no: string
  /** 0 to 9. If it is missing, the service uses the default meter. */
  METER_NO_TYPE?: number
}

export interface Meter extends MeterKey {
  id?: number
  society_id?: number | string | null
  /** In its replies, the service uses this name for `METER_NO_TYPE` (see `MeterKey`). */
  meter_type?: number | string | null
  meter_no?: string | null
  /** The vendor's id of the meter. */
  tp_uid?: string | null
  grid_start?: Amount
  dg_start?: Amount
  ahu_start?: Amount
  reading_start_date?: string | null
  updated_at?: string | null
  /** The code of the meter's site. The site determines the vendor. */
  site_code?: string | null
  /** The meter's options. The service sends JSON text, which `parseMeter` parses. */
  data?: Record<string, unknown> | null
  /** The state of each phase, for the meter service. This app uses only the keys: "A", "B" and "C", or "single". */
  m_status?: Record<string, { s: unknown; u: unknown }> | null
  /** "UP" or "DOWN". A demonstration meter has "ON" or "OFF". */
  status?: string | null

  // The last reading of the meter.
  date_time?: string | null
  grid?: Amount
  dg?: Amount
  grid_kvah?: Amount
  dg_kvah?: Amount
  grid_on?: string | number | null
}

export type MeterStatus = Pick<Meter, 'status' | 'data'>

export const parseMeter = (record: object, METER_NO_TYPE = 0) =>
  parseJsonFields<Meter>({ ...record, METER_NO_TYPE }, ['data', 'm_status'])

export const isSameMeter = (one: MeterKey, other: MeterKey) =>
  isSameId(one.unit_no, other.unit_no) && isSameId(one.METER_NO_TYPE ?? 0, other.METER_NO_TYPE ?? 0)

/** The phases that can be switched separately. */
export const getPhases = ({ m_status }: Meter) =>
  m_status && typeof m_status === 'object' ? Object.keys(m_status).filter((phase) => phase !== 'single') : []

const STATUS_TONES: Record<string, Tone> = { UP: 'success', ON: 'success', DOWN: 'error', OFF: 'error' }

export const getMeterStatusTone = ({ status }: MeterStatus): Tone | undefined => STATUS_TONES[status ?? '']

export const hasMultipleMeters = () => isFlagSet(globalCons.societyConfigurations?.multi_meter as string | undefined)

export const METER_TYPE_FIELD = {
  type: 'choice',
  label: LANG.METER_TYPE,
  initialValue: 0,
  choices: meterType,
  isVisible: hasMultipleMeters,
} as const

export const getMeterTypeName = (type = 0) => meterType[type]?.label ?? ''

/** "B-101", or "B-101 | Meter 2" if units can have several meters. */
export const getMeterName = ({ unit_no, METER_NO_TYPE }: MeterKey) =>
  hasMultipleMeters() ? `${unit_no} | ${getMeterTypeName(METER_NO_TYPE)}` : unit_no
