// The `bill` entry of the configuration: what happens to a unit when its outstanding amount reaches a threshold.
import { parseListOrSingleValue } from '@/common/format/parseJson'
import { LANG } from '@/common/language/texts'
import { getRowsIfList } from '@/common/screen/LoadedRecord'
import type { Check } from '@/common/ui/inputs/checks'
import { parseNumber, type Fields } from '@/common/ui/inputs/fields'
import { parseSettingsObject, createCheckboxField, type SettingValues } from '../settingsEntries'

export interface Threshold {
  name?: string
  /** An empty text if the person has emptied the input. */
  amt?: number | ''
  actions: string[]
}

export interface BillConfig extends SettingValues {
  bal_threshold?: Threshold[]
}

export const THRESHOLD_ACTIONS = { POWERCUT: LANG.POWERCUT, RESTORE: LANG.RESTORE }

export const THRESHOLD_SWITCHES: Fields = {
  bal_threshold_switch: createCheckboxField(LANG.ENABLE_THRESHOLD),
  bal_threshold_level_change_check: createCheckboxField(LANG.ONLY_ACT_ON_THRESHOLD_LEVEL_CHANEG),
  bal_threshold_include_parked_pmts: {
    ...createCheckboxField(LANG.BAL_THRESHOLD_INCLUDE_PARKED_PMTS, LANG.BAL_THRESHOLD_INCLUDE_PARKED_PMTS_TOOLTIP),
    wide: true,
  },
}

const createEmptyBalanceThresholds = (): BillConfig => ({
  bal_threshold: [],
  bal_threshold_holidays: [],
  bal_threshold_happy_hours: {},
  bal_threshold_switch: 0,
  bal_threshold_level_change_check: 0,
})

/** Returns undefined if the stored value can't be parsed. A save of the form then keeps the stored value. */
export function loadThreshold(bill: unknown): BillConfig | undefined {
  if (!bill) return createEmptyBalanceThresholds()
  const config: BillConfig | undefined = parseSettingsObject(bill)
  if (!config?.bal_threshold) return config
  const thresholds = getRowsIfList<Threshold>(config.bal_threshold)
  const parseThreshold = (threshold?: Threshold) => ({
    ...threshold,
    amt: parseNumber(threshold?.amt),
    actions: parseListOrSingleValue(threshold?.actions),
  })
  return thresholds && { ...config, bal_threshold: thresholds.map(parseThreshold) }
}

export const createThresholdChecks = (thresholds: Threshold[] = []) =>
  thresholds.flatMap(({ name, amt }, at): Check[] => [
    [!name, LANG.PROVIDE_NAME_AND_AMOUNT_FOR_THRESHOLD, `threshold name ${at}`],
    [typeof amt !== 'number', LANG.PROVIDE_NAME_AND_AMOUNT_FOR_THRESHOLD, `threshold amount ${at}`],
  ])
