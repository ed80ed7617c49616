import { addChoiceIfMissing } from '@/admin/blocks/labels'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { getSignedInUser } from '@/common/session/session'
import { undefinedToNull } from '@/common/society/jsonFields'
import { createLookUp } from '@/common/society/LookUpList'
import type { Constant } from '@/common/society/records'
import type { Check } from '@/common/ui/inputs/checks'
import type { Choice, Field, Fields } from '@/common/ui/inputs/fields'
import { toChoices } from '@/common/ui/inputs/selection'
import { getUnitLevelChoices } from '@/common/ui/inputs/unitChoice'
import type { Column } from '@/common/ui/lists/Column'
import type { Id } from '../vehicleRequests'

export interface ParkingSlot {
  id?: Id | null
  slot_number?: Id | null
  cluster?: Id | null
  tower?: Id | null
  level?: Id | null
  slot_location?: Id | null
  user_id?: Id | null
  unit_no?: string | null
}

export const SLOT_LOCATION = 'slotlocation'

export const parkingSlotLocations = createLookUp<Constant>('slotLocations', () =>
  DataService.getRequest(encodedPath`constantBySociety/${SLOT_LOCATION}/${getSignedInUser().societyId}`),
)

/** The stored values are English, whatever the language of the screen. */
const LEVEL_CHOICES = [
  { value: 'Upper Basement', label: LANG.UPPER_BASEMENT },
  { value: 'Lower Basement', label: LANG.LOWER_BASEMENT },
  ...[1, 2, 3, 4].map((number) => ({ value: `Level${number}`, label: LANG.LEVEL + number })),
]

/**
 * Creates an input with choices for one field of a parking slot. Only the type `search` allows the person to clear a
 * stored value. The stored value is always among the choices, because an imported parking slot may contain any name.
 */
function createClearableChoiceField(label: string, getChoices: () => Choice[], storedValue?: Id | null) {
  const choices = () => addChoiceIfMissing(getChoices(), storedValue)
  return {
    type: storedValue ? 'search' : 'choice',
    label,
    choices,
    initialValue: storedValue || undefined,
  } satisfies Field
}

export function createSlotFields(slot: ParkingSlot, requiredMessage: string) {
  const clusters = getUnitLevelChoices('cluster')
  const locations = () => toChoices(parkingSlotLocations.rows.map(({ name }) => name))
  return {
    slot_number: { type: 'text', label: LANG.SLOT_NO, required: requiredMessage, initialValue: slot.slot_number ?? '' },
    // If the society has no clusters to choose from, the person types a name, because every slot needs a cluster.
    cluster: {
      ...createClearableChoiceField(LANG.CLUSTER, () => clusters, slot.cluster),
      type: clusters.length ? 'choice' : 'text',
      required: requiredMessage,
    },
    tower: createClearableChoiceField(LANG.TOWER, () => getUnitLevelChoices('tower'), slot.tower),
    level: createClearableChoiceField(LANG.LEVEL, () => LEVEL_CHOICES, slot.level),
    slot_location: createClearableChoiceField(LANG.SLOT_LOCATION, locations, slot.slot_location),
  } satisfies Fields
}

export const createSlotChecks = ({ slot_number, cluster }: ParkingSlot, message: string): Check[] => [
  [!slot_number, message, 'slot_number'],
  [!cluster, message, 'cluster'],
]

/** Fields without an answer keep their loaded values. */
export const mergeAnswers = (slot: ParkingSlot, answers: ParkingSlot): ParkingSlot => ({
  ...slot,
  ...Object.fromEntries(Object.entries(answers).filter(([, value]) => value !== undefined)),
})

/** Applies only the answers that the person has changed, so that a colleague's changes to the slot are kept. */
export const mergeSlotChanges = (
  latestSlot: ParkingSlot,
  initialAnswers: ParkingSlot,
  answers: ParkingSlot,
): ParkingSlot => undefinedToNull(mergeChanges(latestSlot, initialAnswers, answers))

export const SLOT_COLUMNS: Column<ParkingSlot>[] = [
  { key: 'slot_number', label: LANG.SLOT_NO },
  { key: 'cluster', label: LANG.CLUSTER },
  { key: 'level', label: LANG.LEVEL },
  { key: 'slot_location', label: LANG.SLOT_LOCATION },
]
