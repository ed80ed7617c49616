import { LANG } from '@/common/language/texts'
import type { Fields } from '@/common/ui/inputs/fields'

/** A patrol path. The service calls it a group. */
export interface PatrolPath {
  id: number
  name: string
}

/** A place on a path where the guard scans a label. The service calls it a location. */
export interface Checkpoint {
  id: number
  name: string
  group_id: number | string
  order?: number | string | null
}

/** Between `from` and `to`, a round is due every `frequency` minutes. */
export interface PatrolRule {
  id: number
  name: string
  group_id: number | string
  from: string
  to: string
  frequency: number | string
  remarks?: string | null
}

export const describeRule = ({ name, from, to, frequency }: PatrolRule) =>
  `${name}: ${from} – ${to}, ${LANG.PER} ${frequency} ${LANG.MINUTES}`

export function createRuleFields(rule?: PatrolRule) {
  return {
    // This message names all required fields, so the other fields have no message of their own.
    name: { type: 'text', label: LANG.NAME, required: LANG.PATROL_RULE_INPUTS_NEEDED, initialValue: rule?.name },
    frequency: {
      type: 'number',
      label: LANG.FREQUENCY,
      hint: LANG.MINUTES_LABEL,
      required: true,
      min: 1,
      initialValue: rule?.frequency,
    },
    from: { type: 'time', label: LANG.FROM, required: true, initialValue: rule?.from },
    to: { type: 'time', label: LANG.TO, required: true, initialValue: rule?.to },
    remarks: { type: 'lines', label: LANG.REMARKS, initialValue: rule?.remarks ?? '' },
  } satisfies Fields
}
