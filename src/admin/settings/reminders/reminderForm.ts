import { getYMD } from '@/common/format/calendarDays'
import { parseJsonObject } from '@/common/format/decoded'
import { LANG } from '@/common/language/texts'
import { undefinedToNull } from '@/common/society/jsonFields'
import type { Answers, Fields } from '@/common/ui/inputs/fields'
import { joined, parseMap, type Entries } from '../entries'

/** A yearly task of the maintenance service. */
export interface Reminder {
  id: number
  name?: string | null
  /** How many days ahead of its date it goes out. */
  before?: number | string | null
  start_date?: string | null
  /** JSON text: the lists `emails` and `phone_nos`, and `esc_emails` and `esc_phone_nos` for escalations. */
  notifications?: string | null
  data?: { vendor?: unknown; planned_completion_date?: string } | null
}

export type ReminderForm = Answers<ReturnType<typeof reminderFields>>

export const recipientsOf = (reminder?: Reminder) => parseJsonObject<Entries>(reminder?.notifications) ?? {}

/** A vendor is stored as typed, or as a record. */
export function vendorOf(reminder?: Reminder): string {
  const vendor = reminder?.data?.vendor
  return typeof vendor === 'string' ? vendor : String(parseMap(vendor)?.name ?? '')
}

export function reminderFields(reminder?: Reminder) {
  const { emails, phone_nos, esc_emails, esc_phone_nos } = recipientsOf(reminder)
  const listed = (label: string, list: unknown) =>
    ({ type: 'text', label, wide: true, initialValue: joined(list) }) as const
  return {
    name: { type: 'text', label: LANG.NAME, initialValue: reminder?.name ?? '' },
    vendor: { type: 'text', label: LANG.VENDOR, initialValue: vendorOf(reminder) },
    planned_completion_date: {
      type: 'date',
      label: LANG.DATE,
      required: LANG.REMINDER_DATE_IS_REQUIRED,
      initialValue: getYMD(reminder?.data?.planned_completion_date),
    },
    before: { type: 'number', label: LANG.DAYS_BEFORE, min: 0, initialValue: reminder?.before ?? '' },
    emails: listed(LANG.EMAIL_COMA_SEPREATED, emails),
    phones: listed(LANG.PHONE_COMMA_SEPREATED, phone_nos),
    esc_emails: listed(`${LANG.ESCALATION}: ${LANG.EMAIL_COMA_SEPREATED}`, esc_emails),
    esc_phones: listed(`${LANG.ESCALATION}: ${LANG.PHONE_COMMA_SEPREATED}`, esc_phone_nos),
  } satisfies Fields
}

export function reminderBody(form: ReminderForm, reminder?: Reminder) {
  return {
    ...reminder,
    ...(reminder ? undefinedToNull(form) : form),
    ...(reminder && { planned_week: reminder.start_date }),
    vendor: form.vendor === vendorOf(reminder) ? reminder?.data?.vendor : form.vendor,
    notifications: notificationsOf(form, reminder),
    category: 'REMINDER',
    frequency: 'Y',
  }
}

/** A text that could not be read stays. Lists for escalations are there only once somebody was named in them. */
function notificationsOf({ emails, phones, esc_emails, esc_phones }: ReminderForm, reminder?: Reminder): string | null {
  const stored = recipientsOf(reminder)
  const listOf = (text: string) => text && text.split(',')
  const recipients = {
    ...stored,
    emails: listOf(emails),
    phone_nos: listOf(phones),
    esc_emails: listOf(esc_emails) || (stored.esc_emails && ''),
    esc_phone_nos: listOf(esc_phones) || (stored.esc_phone_nos && ''),
  }
  if (Object.values(recipients).some(joined)) return JSON.stringify(recipients)
  return parseJsonObject(reminder?.notifications) ? null : reminder?.notifications || null
}
