import { createPatternChecks } from '@/admin/blocks/contactChecks'
import { CONSTANTS } from '@/common/constants'
import { LANG } from '@/common/language/texts'
import { validateForm } from '@/common/ui/inputs/checks'
import type { Fields } from '@/common/ui/inputs/fields'

export interface Contact {
  name?: string | null
  phone_no?: string | number | null
  email?: string | null
}

export const createContactFields = ({ name, phone_no, email }: Contact = {}) =>
  ({
    name: { type: 'text', label: LANG.NAME, initialValue: name ?? '', required: LANG.PLEASE_ENTER_NAME },
    phone_no: {
      type: 'phone',
      label: LANG.PHONE_NO,
      initialValue: String(phone_no ?? ''),
      required: LANG.PLEASE_ENTER_PHONE_NO,
    },
    email: { type: 'email', label: LANG.EMAIL, initialValue: email ?? '' },
  }) satisfies Fields

const CONTACT_PATTERNS = { name: CONSTANTS.NAME, phone_no: CONSTANTS.PHONE, email: CONSTANTS.EMAIL }

export const validateContact = (form: Contact, storedContact?: Contact) =>
  validateForm(createPatternChecks(form, CONTACT_PATTERNS, storedContact))
