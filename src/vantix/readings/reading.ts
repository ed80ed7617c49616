// A run-time reading describes one period in which an asset was running.
import { toDate, formatToMinute, type DateValue } from '@/common/format/dates'
import { num } from '@/common/format/numbers'
import { LANG } from '@/common/language/texts'
import type { Tone } from '@/common/toast'
import type { Check } from '@/common/ui/inputs/checks'
import type { Column } from '@/common/ui/lists/Column'
import type { Reading } from '../api/IotService'
import { hasValue, type Values } from '../forms/fieldValues'
import { decorate, timestamp } from '../frame/display'
import type { Efficiency } from '../records/asset'

export const READING_COLUMNS: Column<Reading>[] = [
  ...['Start Time', 'End Time'].map((key) => ({
    key,
    label: decorate(key),
    text: (reading: Reading) => timestamp(reading[key], 'DD MMM, h:mm a'),
  })),
  ...['Duration', 'Start Unit', 'End Unit', 'Total Unit', 'Fuel'].map((key) => ({
    key,
    label: decorate(key),
    numeric: true,
  })),
]

/**
 * Returns the initial values of a new reading. Some readings have only hours and no "End Unit", so "Start Unit" comes
 * from the latest reading that has one. Expects the newest reading first.
 */
export const createInitialValues = (previousReadings: readonly Reading[]): Values => ({
  'Start Time': formatToMinute(new Date()),
  'Start Unit': previousReadings.map((reading) => num(reading['End Unit'])).find(Number.isFinite) ?? 0,
})

const toMilliseconds = (value: unknown) => toDate(value as DateValue)?.getTime()

export function createReadingChecks(reading: Values): Check[] {
  const [start, end] = [toMilliseconds(reading['Start Time']), toMilliseconds(reading['End Time'])]
  return [
    [!start || !end, LANG.START_AND_END_NEEDED, start ? 'End Time' : 'Start Time'],
    [start! > end!, LANG.END_BEFORE_START, 'End Time'],
    [!hasValue(reading.Duration), LANG.DURATION_NEEDED, 'Duration'],
    [Number(reading.Duration) < 0, LANG.DURATION_NEGATIVE, 'Duration'],
    [Number(reading['Total Unit']) < 0, LANG.TOTAL_UNIT_NEGATIVE, 'Total Unit'],
  ]
}

export const createReadingBody = (reading: Values): Values => ({
  ...reading,
  'Start Time': toMilliseconds(reading['Start Time']),
  'End Time': toMilliseconds(reading['End Time']),
  Fuel: reading.Fuel === 'null' ? '' : (reading.Fuel ?? ''),
})

export function getEfficiencyVerdict({ efficiency }: Efficiency): { tone: Tone; text: string } | undefined {
  const ratio = parseFloat(String(efficiency))
  if (isNaN(ratio)) return undefined
  if (ratio > 0.8) return { tone: 'success', text: LANG.PERFORMANCE_GOOD }
  return ratio >= 0.4
    ? { tone: 'warning', text: LANG.NEEDS_MAINTENANCE }
    : { tone: 'error', text: LANG.NEEDS_URGENT_MAINTENANCE }
}
