import { LANG } from '@/common/language/texts'
import type { Fields } from '@/common/ui/inputs/fields'

/** The service calls it a group. */
export interface Path {
  id: number
  name: string
}

/** The service calls it a location. */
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

export const ruleInWords = ({ name, from, to, frequency }: PatrolRule) =>
  `${name}: ${from} – ${to}, ${LANG.PER} ${frequency} ${LANG.MINUTES}`

export function ruleFields(rule?: PatrolRule) {
  return {
    // This text speaks for all four, so one field is enough to carry it.
    name: { type: 'text', label: LANG.NAME, needed: LANG.PATROL_RULE_INPUTS_NEEDED, value: rule?.name },
    frequency: {
      type: 'number',
      label: LANG.FREQUENCY,
      hint: LANG.MINUTES_LABEL,
      needed: true,
      min: 1,
      value: rule?.frequency,
    },
    from: { type: 'time', label: LANG.FROM, needed: true, value: rule?.from },
    to: { type: 'time', label: LANG.TO, needed: true, value: rule?.to },
    remarks: { type: 'lines', label: LANG.REMARKS, value: rule?.remarks ?? '' },
  } satisfies Fields
}
