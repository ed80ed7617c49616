// Shows, edits and sends the points of a field's history. A point is one recorded value.
import { toDate, formatToMinute } from '@/common/format/dates'
import { parseJsonObject } from '@/common/format/parseJson'
import { LANG } from '@/common/language/texts'
import type { Column } from '@/common/ui/lists/Column'
import { convertStrings } from '@/vantix/api/IotService'
import type { DataPoint } from '@/vantix/api/PPMIotService'
import { toMillisecondsIfEpoch, resolveEmployee, timestamp } from '@/vantix/frame/display'
import { site } from '@/vantix/frame/siteCaches'
import { isFileField, type PPMField } from '@/vantix/records/form'
import { parseStoredList } from '@/vantix/records/node'

export interface PointDraft {
  /** The point that is being corrected. Undefined for a new one. */
  point?: DataPoint
  time: string
  value: unknown
}

const DATE_TIME_PATTERN = 'DD MMM YYYY, h:mm a'

export const parseFileAddresses = (point: DataPoint, { id }: PPMField) =>
  parseStoredList(parseJsonObject<string[]>(point[id])).map(String)

function formatPointValue(point: DataPoint, field: PPMField): string {
  const value = point[field.id] ?? ''
  if (isFileField(field)) return parseFileAddresses(point, field).join(' ') || '-'
  switch (field.type) {
    case 'date':
      return timestamp(value, 'dd MMM yyyy') || value
    case 'datetime':
      return timestamp(value, DATE_TIME_PATTERN) || value
    case 'toggle':
      return String(value) === 'true' ? LANG.PLAIN_YES : LANG.NO
    case 'select_location':
      return site.locations?.find(({ uuid }) => uuid === value)?.Name ?? value
    default:
      return value
  }
}

const SOURCE_LABELS: Record<string, string> = { M: LANG.MANUAL, 0: LANG.SYSTEM_SOURCE, S: LANG.SENSOR }

export const getSourceLabel = ({ tp = '' }: DataPoint) => (Object.hasOwn(SOURCE_LABELS, tp) ? SOURCE_LABELS[tp]! : tp)

export function createPointColumns(field: PPMField, points: readonly DataPoint[]): Column<DataPoint>[] {
  const rowNumbers = new Map(points.map((point, at) => [point, at + 1]))
  return [
    { key: 'number', label: '#', text: (point) => String(rowNumbers.get(point)) },
    { key: 'value', label: field.col_name, text: (point) => formatPointValue(point, field) },
    { key: 'at', label: LANG.TIMESTAMP, text: ({ at }) => timestamp(at, DATE_TIME_PATTERN) },
    {
      key: 'by',
      label: LANG.CREATED_BY_USER,
      text: (point) => `${resolveEmployee(point.by)} ${getSourceLabel(point) ?? ''}`.trim(),
    },
  ]
}

export const createDraft = (): PointDraft => ({ time: formatToMinute(new Date()), value: '' })

export function toDraft(point: DataPoint, field: PPMField): PointDraft {
  const storedValue = point[field.id] ?? ''
  const value = isFileField(field)
    ? parseFileAddresses(point, field)
    : field.type === 'toggle'
      ? String(storedValue) === 'true'
      : storedValue
  return { point, time: formatToMinute(toMillisecondsIfEpoch(point.at)), value }
}

/** The saved point is always marked as entered by hand (`M`), whatever its source was. */
export function createDataPointBody({ point, time, value }: PointDraft, field: PPMField): Partial<DataPoint> {
  const at = Math.floor((toDate(time) ?? new Date()).getTime() / 1000) * 1000
  const storedValue = isFileField(field) ? JSON.stringify(value || []) : value
  return convertStrings({ ...point, [field.id]: storedValue, at, tp: 'M' })
}
