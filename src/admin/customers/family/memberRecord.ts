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

export const MOST_MEMBERS = 6

/** By the word that is stored, which is English whatever language the form is in. */
const RELATIONS: Labels = {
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

export const getRelationLabel = (relation?: string | null) => getLabel(RELATIONS, relation)

export const relationChoices = (stored?: string | null) => toChoicesWithStored(RELATIONS, stored)

export function updateBody(member: Member, updated_by: number) {
  const { activated_at, role_id, is_staff, resident_id, ...rest } = member
  return { ...rest, updated_by }
}
