import { LANG } from '@/common/language/texts'
import type { Answers, Fields } from '@/common/ui/inputs/fields'

export const SOCIETY_FIELDS = {
  name: { type: 'text', label: LANG.SOCIETY_NAME, needed: true },
  address: { type: 'lines', label: LANG.ADDRESS, rows: 2, needed: true },
} satisfies Fields

export const ADMIN_FIELDS = {
  admin_name: { type: 'text', label: LANG.ADMIN_NAME, needed: true },
  phone_no: { type: 'phone', label: LANG.PHONE_NO, needed: true },
  email: { type: 'email', label: LANG.EMAIL, needed: true },
  password: { type: 'password', label: LANG.PASSWORD, needed: true },
  con_password: { type: 'password', label: LANG.CONFIRM_PASSWORD, needed: true },
} satisfies Fields

export type Registration = Answers<typeof SOCIETY_FIELDS & typeof ADMIN_FIELDS>

export type RegisteredSociety = Partial<Omit<Registration, 'password' | 'con_password'>> & { id: number }
