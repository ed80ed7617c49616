// The lists of people who get alerts and reports. The form contains each list as a comma-separated text in a field that
// ends in `_arr`. For example, the field for `panic_phone` is `panic_phone_arr`.
import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'
import { joinWithCommas, type SettingValues } from '../settingsEntries'

const MOBILE_PATTERN = /^\d{10}$/
const EMAIL_PATTERN =
  /^([^<>()[\]\\.,;:\s@"]+(\.[^<>()[\]\\.,;:\s@"]+)*|".+")@(\[\d{1,3}(\.\d{1,3}){3}\]|([a-z\d-]+\.)+[a-z]{2,})$/i

/** The lists are checked in this order. A panic number may be a landline or a short code, so any text is valid. */
const RECIPIENT_LISTS: [key: string, pattern: RegExp, warning: string][] = [
  ['custom_sms_add_comp', MOBILE_PATTERN, LANG.CUSTOM_ADD_COMPLAINT_PHONE_NUMBER_NOT_VALID],
  ['panic_phone', /\S/, LANG.PANIC_PHONE_NUMBER_NOT_VALID],
  ['panic_email', EMAIL_PATTERN, LANG.PANIC_EMAIL_IDS_NOT_VALID],
  ['vms_report_emails', EMAIL_PATTERN, LANG.VMS_REPORTING_EMAIL_IDS_ARE_NOT_VALID],
  ['complaint_report_emails', EMAIL_PATTERN, LANG.COMPLAINT_REPORTING_EMAIL_IDS_ARE_NOT_VALID],
  ['attendance_report_emails', EMAIL_PATTERN, LANG.SCHEDULE_COMPLAINT_REPORTING_EMAIL_IDS_ARE_NOT_VALID],
  ['schd_comp_email', EMAIL_PATTERN, LANG.SCHEDULE_COMPLAINT_REPORTING_EMAIL_IDS_ARE_NOT_VALID],
]

function parseRecipients(form: SettingValues, key: string): string[] {
  const text = String(form[`${key}_arr`] ?? '')
  return text ? text.split(',').map((part) => part.trim()) : []
}

export const toRecipientTexts = (stored: SettingValues): SettingValues =>
  Object.fromEntries(RECIPIENT_LISTS.map(([key]) => [`${key}_arr`, joinWithCommas(stored[key])]))

export const toRecipientLists = (form: SettingValues): SettingValues =>
  Object.fromEntries(RECIPIENT_LISTS.map(([key]) => [key, parseRecipients(form, key)]))

export const createRecipientChecks = (form: SettingValues): Check[] =>
  RECIPIENT_LISTS.map(([key, pattern, warning]) => [
    !parseRecipients(form, key).every((recipient) => pattern.test(recipient)),
    warning,
    `${key}_arr`,
  ])
