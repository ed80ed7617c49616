// The lists of people who get alerts and reports. Each is edited as a comma-separated text, `<key>_arr`.
import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'
import { joined, type Entries } from '../entries'

const MOBILE = /^\d{10}$/
const EMAIL =
  /^([^<>()[\]\\.,;:\s@"]+(\.[^<>()[\]\\.,;:\s@"]+)*|".+")@(\[\d{1,3}(\.\d{1,3}){3}\]|([a-z\d-]+\.)+[a-z]{2,})$/i

/** In the order in which they are checked. A panic number may be a landline or a short code, so any text will do. */
const LISTS: [key: string, rule: RegExp, warning: string][] = [
  ['custom_sms_add_comp', MOBILE, LANG.CUSTOM_ADD_COMPLAINT_PHONE_NUMBER_NOT_VALID],
  ['panic_phone', /\S/, LANG.PANIC_PHONE_NUMBER_NOT_VALID],
  ['panic_email', EMAIL, LANG.PANIC_EMAIL_IDS_NOT_VALID],
  ['vms_report_emails', EMAIL, LANG.VMS_REPORTING_EMAIL_IDS_ARE_NOT_VALID],
  ['complaint_report_emails', EMAIL, LANG.COMPLAINT_REPORTING_EMAIL_IDS_ARE_NOT_VALID],
  ['attendance_report_emails', EMAIL, LANG.SCHEDULE_COMPLAINT_REPORTING_EMAIL_IDS_ARE_NOT_VALID],
  ['schd_comp_email', EMAIL, LANG.SCHEDULE_COMPLAINT_REPORTING_EMAIL_IDS_ARE_NOT_VALID],
]

function partsOf(form: Entries, key: string): string[] {
  const text = String(form[`${key}_arr`] ?? '')
  return text ? text.split(',').map((part) => part.trim()) : []
}

export const recipientTexts = (stored: Entries): Entries =>
  Object.fromEntries(LISTS.map(([key]) => [`${key}_arr`, joined(stored[key])]))

export const recipientLists = (form: Entries): Entries =>
  Object.fromEntries(LISTS.map(([key]) => [key, partsOf(form, key)]))

export const recipientChecks = (form: Entries): Check[] =>
  LISTS.map(([key, rule, warning]) => [!partsOf(form, key).every((part) => rule.test(part)), warning, `${key}_arr`])
