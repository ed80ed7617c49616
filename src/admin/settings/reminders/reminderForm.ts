import { getYMD } from '@/common/format/calendarDays'
import { decoded } from '@/common/format/decoded'
import { LANG } from '@/common/language/texts'
import { withEmptied } from '@/common/society/jsonFields'
import type { Answers, Fields } from '@/common/ui/inputs/fields'
import { joined, mapOf, type Entries } from '../entries'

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

export const recipientsOf = (reminder?: Reminder) => decoded<Entries>(reminder?.notifications) ?? {}

/** A vendor is stored as typed, or as a record. */
export function vendorOf(reminder?: Reminder): string {
  const vendor = reminder?.data?.vendor
  return typeof vendor === 'string' ? vendor : String(mapOf(vendor)?.name ?? '')
}

export function reminderFields(reminder?: Reminder) {
  const { emails, phone_nos } = recipientsOf(reminder)
  return {
    name: { type: 'text', label: LANG.NAME, value: reminder?.name ?? '' },
    vendor: { type: 'text', label: LANG.VENDOR, value: vendorOf(reminder) },
    planned_completion_date: {
      type: 'date',
      label: LANG.DATE,
      needed: LANG.REMINDER_DATE_IS_REQUIRED,
      value: getYMD(reminder?.data?.planned_completion_date),
    },
    before: { type: 'number', label: LANG.DAYS_BEFORE, min: 0, value: reminder?.before ?? '' },
    emails: { type: 'text', label: LANG.EMAIL_COMA_SEPREATED, wide: true, value: joined(emails) },
    phones: { type: 'text', label: LANG.PHONE_COMMA_SEPREATED, wide: true, value: joined(phone_nos) },
  } satisfies Fields
}

export function reminderBody(form: ReminderForm, reminder?: Reminder) {
  const { esc_emails, esc_phone_nos } = recipientsOf(reminder)
  return {
    ...reminder,
    ...(reminder ? withEmptied(form) : form),
    ...(reminder && {
      planned_week: reminder.start_date,
      esc_emails: joined(esc_emails),
      esc_phones: joined(esc_phone_nos),
    }),
    vendor: form.vendor === vendorOf(reminder) ? reminder?.data?.vendor : form.vendor,
    notifications: notificationsOf(form, reminder),
    category: 'REMINDER',
    frequency: 'Y',
  }
}

/** The form does not show who gets escalations, so they stay; and so does a text that could not be read. */
function notificationsOf({ emails, phones }: ReminderForm, reminder?: Reminder): string | null {
  const listOf = (text: string) => text && text.split(',')
  const recipients = { ...recipientsOf(reminder), emails: listOf(emails), phone_nos: listOf(phones) }
  if (Object.values(recipients).some(joined)) return JSON.stringify(recipients)
  return decoded(reminder?.notifications) ? null : reminder?.notifications || null
}
