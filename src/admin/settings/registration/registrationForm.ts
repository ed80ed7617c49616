import { LANG } from '@/common/language/texts'
import type { Answers, Fields } from '@/common/ui/inputs/fields'

export const SOCIETY_FIELDS = {
  name: { type: 'text', label: LANG.SOCIETY_NAME, required: true },
  address: { type: 'lines', label: LANG.ADDRESS, rows: 2, required: true },
} satisfies Fields

export const ADMIN_FIELDS = {
  admin_name: { type: 'text', label: LANG.ADMIN_NAME, required: true },
  phone_no: { type: 'phone', label: LANG.PHONE_NO, required: true },
  email: { type: 'email', label: LANG.EMAIL, required: true },
  password: { type: 'password', label: LANG.PASSWORD, required: true },
  con_password: { type: 'password', label: LANG.CONFIRM_PASSWORD, required: true },
} satisfies Fields

export type Registration = Answers<typeof SOCIETY_FIELDS & typeof ADMIN_FIELDS>

export type RegisteredSociety = Partial<Omit<Registration, 'password' | 'con_password'>> & { id: number }
