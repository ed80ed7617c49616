import { patternChecks } from '@/admin/blocks/contactChecks'
import { CONSTANTS } from '@/common/constants'
import { LANG } from '@/common/language/texts'
import { passes } from '@/common/ui/inputs/checks'
import type { Fields } from '@/common/ui/inputs/fields'

export interface Contact {
  name?: string | null
  phone_no?: string | number | null
  email?: string | null
}

/** Who an account belongs to. */
export const contactFields = ({ name, phone_no, email }: Contact = {}) =>
  ({
    name: { type: 'text', label: LANG.NAME, value: name ?? '', needed: LANG.PLEASE_ENTER_NAME },
    phone_no: {
      type: 'phone',
      label: LANG.PHONE_NO,
      value: String(phone_no ?? ''),
      needed: LANG.PLEASE_ENTER_PHONE_NO,
    },
    email: { type: 'email', label: LANG.EMAIL, value: email ?? '' },
  }) satisfies Fields

const PATTERNS = { name: CONSTANTS.NAME, phone_no: CONSTANTS.PHONE, email: CONSTANTS.EMAIL }

/** A stored value that fits no pattern, such as a foreign number, does not stand in the way of another change. */
export function isValidContact(form: Contact, stored: Contact = {}): boolean {
  const isKept = (name = '') => String(form[name as keyof Contact]) === String(stored[name as keyof Contact])
  return passes(patternChecks(form, PATTERNS).filter(([, , name]) => !isKept(name)))
}
