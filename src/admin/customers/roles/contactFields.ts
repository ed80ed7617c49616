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

export const isValidContact = (form: Contact, stored?: Contact) => passes(patternChecks(form, PATTERNS, stored))
