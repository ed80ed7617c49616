import { toChoicesWithStored, getLabel, type Labels } from '@/admin/blocks/labels'
import { LANG } from '@/common/language/texts'

export interface Member {
  id?: number
  name?: string
  phone_no?: string | null
  email?: string | null
  relation?: string | null
  image_src?: string | null
  resident_id?: number
  role_id?: number
  is_staff?: unknown
  activated_at?: string | null
}

export const MAX_MEMBERS = 6

/** The keys are the stored values. They are English, whatever the language of the screen. */
const RELATION_LABELS: Labels = {
  Mother: LANG.MOTHER,
  Father: LANG.FATHER,
  Spouse: LANG.SPOUSE,
  Daughter: LANG.DAUGHTER,
  Son: LANG.SON,
  Sibling: LANG.SIBLING,
  Parents: LANG.PARENTS,
  Grandparent: LANG.GRANDPARENTS,
  Children: LANG.CHILDREN,
  Grandchildren: LANG.GRANDCHILDREN,
  Inlaws: LANG.INLAWS,
}

export const getRelationLabel = (relation?: string | null) => getLabel(RELATION_LABELS, relation)

export const getRelationChoices = (storedRelation?: string | null) =>
  toChoicesWithStored(RELATION_LABELS, storedRelation)

export function createMemberUpdateBody(member: Member, updated_by: number) {
  const { activated_at, role_id, is_staff, resident_id, ...sentFields } = member
  return { ...sentFields, updated_by }
}
