// What happens to a unit as its outstanding amount grows: the `bill` entry of the society's configuration.
import { parseListOrSingle } from '@/common/format/decoded'
import { LANG } from '@/common/language/texts'
import { getRowsIfList } from '@/common/screen/Loaded'
import type { Check } from '@/common/ui/inputs/checks'
import { parseNumber, type Fields } from '@/common/ui/inputs/fields'
import { parseMap, tick, type Entries } from '../entries'

export interface Threshold {
  name?: string
  /** An emptied input answers an empty text. */
  amt?: number | ''
  actions: string[]
}

export interface BillConfig extends Entries {
  bal_threshold?: Threshold[]
}

export const THRESHOLD_ACTIONS = { POWERCUT: LANG.POWERCUT, RESTORE: LANG.RESTORE }

export const THRESHOLD_SWITCHES: Fields = {
  bal_threshold_switch: tick(LANG.ENABLE_THRESHOLD),
  bal_threshold_level_change_check: tick(LANG.ONLY_ACT_ON_THRESHOLD_LEVEL_CHANEG),
  bal_threshold_include_parked_pmts: {
    ...tick(LANG.BAL_THRESHOLD_INCLUDE_PARKED_PMTS, LANG.BAL_THRESHOLD_INCLUDE_PARKED_PMTS_TOOLTIP),
    wide: true,
  },
}

const noThresholds = (): BillConfig => ({
  bal_threshold: [],
  bal_threshold_holidays: [],
  bal_threshold_happy_hours: {},
  bal_threshold_switch: 0,
  bal_threshold_level_change_check: 0,
})

/** Undefined for an entry that cannot be read, and so must not be written. */
export function loadThreshold(bill: unknown): BillConfig | undefined {
  if (!bill) return noThresholds()
  const config: BillConfig | undefined = parseMap(bill)
  if (!config?.bal_threshold) return config
  const thresholds = getRowsIfList<Threshold>(config.bal_threshold)
  const read = (one?: Threshold) => ({ ...one, amt: parseNumber(one?.amt), actions: parseListOrSingle(one?.actions) })
  return thresholds && { ...config, bal_threshold: thresholds.map(read) }
}

export const thresholdChecks = (thresholds: Threshold[] = []) =>
  thresholds.flatMap(({ name, amt }, at): Check[] => [
    [!name, LANG.PROVIDE_NAME_AND_AMOUNT_FOR_THRESHOLD, `threshold name ${at}`],
    [typeof amt !== 'number', LANG.PROVIDE_NAME_AND_AMOUNT_FOR_THRESHOLD, `threshold amount ${at}`],
  ])
