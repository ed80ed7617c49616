import { getYMD } from '@/common/format/calendarDays'
import { parseJsonObject } from '@/common/format/parseJson'
import { LANG } from '@/common/language/texts'
import { undefinedToNull } from '@/common/society/jsonFields'
import type { Answers, Fields } from '@/common/ui/inputs/fields'
import { joinWithCommas, parseSettingsObject, type SettingValues } from '../settingsEntries'

/** A reminder is stored as a yearly task of the maintenance service. */
export interface Reminder {
  id: number
  name?: string | null
  /** The reminder is sent this many days before its date. */
  before?: number | string | null
  start_date?: string | null
  /** JSON text with the lists `emails` and `phone_nos`, and for escalations `esc_emails` and `esc_phone_nos`. */
  notifications?: string | null
  data?: { vendor?: unknown; planned_completion_date?: string } | null
}

export type ReminderForm = Answers<ReturnType<typeof createReminderFields>>

export const parseRecipientLists = (reminder?: Reminder) =>
  parseJsonObject<SettingValues>(reminder?.notifications) ?? {}

export function getVendorName(reminder?: Reminder): string {
  const vendor = reminder?.data?.vendor
  return typeof vendor === 'string' ? vendor : String(parseSettingsObject(vendor)?.name ?? '')
}

export function createReminderFields(reminder?: Reminder) {
  const { emails, phone_nos, esc_emails, esc_phone_nos } = parseRecipientLists(reminder)
  const createListField = (label: string, list: unknown) =>
    ({ type: 'text', label, wide: true, initialValue: joinWithCommas(list) }) as const
  return {
    name: { type: 'text', label: LANG.NAME, initialValue: reminder?.name ?? '' },
    vendor: { type: 'text', label: LANG.VENDOR, initialValue: getVendorName(reminder) },
    planned_completion_date: {
      type: 'date',
      label: LANG.DATE,
      required: LANG.REMINDER_DATE_IS_REQUIRED,
      initialValue: getYMD(reminder?.data?.planned_completion_date),
    },
    before: { type: 'number', label: LANG.DAYS_BEFORE, min: 0, initialValue: reminder?.before ?? '' },
    emails: createListField(LANG.EMAIL_COMA_SEPREATED, emails),
    phones: createListField(LANG.PHONE_COMMA_SEPREATED, phone_nos),
    esc_emails: createListField(`${LANG.ESCALATION}: ${LANG.EMAIL_COMA_SEPREATED}`, esc_emails),
    esc_phones: createListField(`${LANG.ESCALATION}: ${LANG.PHONE_COMMA_SEPREATED}`, esc_phone_nos),
  } satisfies Fields
}

export function createReminderBody(form: ReminderForm, reminder?: Reminder) {
  return {
    ...reminder,
    ...(reminder ? undefinedToNull(form) : form),
    ...(reminder && { planned_week: reminder.start_date }),
    vendor: form.vendor === getVendorName(reminder) ? reminder?.data?.vendor : form.vendor,
    notifications: createNotifications(form, reminder),
    category: 'REMINDER',
    frequency: 'Y',
  }
}

/**
 * Returns the recipients as JSON text, or null if there are none. Stored text that isn't valid JSON is kept until the
 * person enters recipients. An empty escalation field is sent only if the reminder had recipients for it before.
 */
function createNotifications(
  { emails, phones, esc_emails, esc_phones }: ReminderForm,
  reminder?: Reminder,
): string | null {
  const stored = parseRecipientLists(reminder)
  const splitUnlessEmpty = (text: string) => text && text.split(',')
  const recipients = {
    ...stored,
    emails: splitUnlessEmpty(emails),
    phone_nos: splitUnlessEmpty(phones),
    esc_emails: splitUnlessEmpty(esc_emails) || (stored.esc_emails && ''),
    esc_phone_nos: splitUnlessEmpty(esc_phones) || (stored.esc_phone_nos && ''),
  }
  if (Object.values(recipients).some(joinWithCommas)) return JSON.stringify(recipients)
  return parseJsonObject(reminder?.notifications) ? null : reminder?.notifications || null
}
