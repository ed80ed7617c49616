import { LANG } from '@/common/language/texts'

export const SECTIONS = [
  { key: 'complaint', label: LANG.COMPLAINT },
  { key: 'society', label: LANG.SOCIETY_SETTINGS },
  { key: 'billing', label: LANG.BILLING },
  { key: 'threshold', label: LANG.THRESOLD },
  { key: 'payment', label: LANG.PAYMENT },
  { key: 'sequence', label: LANG.SEQUENCE },
  { key: 'freeze', label: LANG.FREEZE },
  { key: 'meter', label: LANG.METER },
  { key: 'reminder', label: LANG.REMINDERS },
  { key: 'template', label: LANG.TEMPLATES },
  { key: 'duty', label: LANG.UPDATE_STAFF_DUTY },
  { key: 'password', label: LANG.CHANGE_PASSWORD },
  { key: 'parameters', label: LANG.PARAMETERS },
] as const

export type Section = (typeof SECTIONS)[number]['key']
