import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'
import { parseNumber } from '@/common/ui/inputs/fields'
import { shownIn, withTicksAs, type Entries } from '../entries'
import { loadThreshold, thresholdChecks, type BillConfig } from './billConfig'
import { CONFIGURATION_FIELDS } from './configurationFields'
import { recipientChecks, recipientLists, recipientTexts } from './recipients'

export interface ConfigurationForm extends Entries {
  bill?: BillConfig
}

export const configurationForm = (stored: Entries): ConfigurationForm => ({
  ...shownIn(CONFIGURATION_FIELDS, stored),
  ...recipientTexts(stored),
  default_bill_charge: parseNumber(stored.default_bill_charge),
  bill: loadThreshold(stored.bill),
})

export function configurationChecks(form: ConfigurationForm): Check[] {
  const hasReminderDay =
    form.auto_due_reminder_before_due_date || form.auto_due_reminder_first_day || form.auto_due_reminder_second_day
  return [
    ...recipientChecks(form),
    [form.bill_auto_debit && !Number(form.bill_auto_debit_date), LANG.SELECT_AUTO_DEBIT_DATE, 'bill_auto_debit_date'],
    [
      form.auto_due_reminder && !hasReminderDay,
      LANG.SELECT_ATLEAST_ONE_DATE_FOR_AUTO_DUE_REMINDER,
      'auto_due_reminder_before_due_date',
    ],
    [
      Number(form.flat_no_len) < 0,
      LANG.PROVIDE_A_POSITIVE_VALUE_FOR_SOCIETYS_FLAT_NO_CHARACTERS_LENGTH_OR_0_ZERO_FOR_ANY_LENGTH,
      'flat_no_len',
    ],
    ...thresholdChecks(form.bill?.bal_threshold),
  ]
}

/** The stored record with the edits. The texts of the lists travel with it. */
export function configurationBody(stored: Entries, form: ConfigurationForm, edits: Entries): Entries {
  const lists = recipientLists(form)
  const record = {
    ...stored,
    ...withTicksAs(1, 0, edits),
    ...lists,
    ...recipientTexts(lists),
    schd_comp_email_days: Math.max(0, parseNumber(form.schd_comp_email_days) ?? 0),
    flat_no_len: form.flat_no_len ?? 0,
    default_bill_charge: form.default_bill_charge,
    bill: form.bill ?? stored.bill,
  }
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value != null))
}
