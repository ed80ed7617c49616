import { LANG } from '@/common/language/texts'
import { blankForm, type Answers, type Fields } from '@/common/ui/inputs/fields'
import { choicesAt } from '@/common/ui/inputs/unitChoice'
import { flatCategories } from '@/admin/services/flatCategories'
import { ownNumber } from '../units/form/unitForm'
import type { Unit } from '../units/unitRecord'

export type ResidentForm = Answers<ReturnType<typeof residentFields>>

export function residentFields(user: Partial<Unit> = {}) {
  return {
    name: { type: 'text', label: LANG.RESIDENT_NAME, needed: true, value: user.name },
    phone_no: { type: 'phone', label: LANG.MOBILE_NO, value: String(user.phone_no ?? '') },
    email: { type: 'email', label: LANG.EMAIL, value: user.email ?? '' },
    block: { type: 'choice', label: LANG.CLUSTER, choices: choicesAt('cluster'), value: user.block || undefined },
    tower: { type: 'choice', label: LANG.TOWER, choices: choicesAt('tower'), value: user.tower || undefined },
    flat_no: {
      type: 'text',
      label: LANG.UNIT_NO,
      hint: LANG.UNIT_NO_WITHOUT_TOWER,
      needed: true,
      value: ownNumber(user),
    },
    flat_category: {
      type: 'choice',
      label: LANG.FLAT_CATEGORY,
      choices: () => flatCategories.choices,
      value: user.flat_category ?? undefined,
    },
  } satisfies Fields
}

export const residentForm = (user: Unit): ResidentForm => blankForm(residentFields(user))
