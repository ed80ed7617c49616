import { LANG } from '@/common/language/texts'
import { createForm, type Answers, type Fields } from '@/common/ui/inputs/fields'
import { getUnitLevelChoices } from '@/common/ui/inputs/unitChoice'
import { flatCategories } from '@/admin/services/flatCategories'
import { getNumberWithoutTower } from '../units/form/unitForm'
import type { Unit } from '../units/unitRecord'

export type ResidentForm = Answers<ReturnType<typeof createResidentFields>>

export function createResidentFields(user: Partial<Unit> = {}) {
  return {
    name: { type: 'text', label: LANG.RESIDENT_NAME, required: true, initialValue: user.name },
    phone_no: { type: 'phone', label: LANG.MOBILE_NO, initialValue: String(user.phone_no ?? '') },
    email: { type: 'email', label: LANG.EMAIL, initialValue: user.email ?? '' },
    block: {
      type: 'choice',
      label: LANG.CLUSTER,
      choices: getUnitLevelChoices('cluster'),
      initialValue: user.block || undefined,
    },
    tower: {
      type: 'choice',
      label: LANG.TOWER,
      choices: getUnitLevelChoices('tower'),
      initialValue: user.tower || undefined,
    },
    flat_no: {
      type: 'text',
      label: LANG.UNIT_NO,
      hint: LANG.UNIT_NO_WITHOUT_TOWER,
      required: true,
      initialValue: getNumberWithoutTower(user),
    },
    flat_category: {
      type: 'choice',
      label: LANG.FLAT_CATEGORY,
      choices: () => flatCategories.choices,
      initialValue: user.flat_category ?? undefined,
    },
  } satisfies Fields
}

export const toResidentForm = (user: Unit): ResidentForm => createForm(createResidentFields(user))
