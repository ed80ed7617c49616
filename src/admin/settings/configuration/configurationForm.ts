import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'
import { parseNumber } from '@/common/ui/inputs/fields'
import { toFieldValues, replaceBooleans, type SettingValues } from '../settingsEntries'
import { loadThreshold, createThresholdChecks, type BillConfig } from './billConfig'
import { CONFIGURATION_FIELDS } from './configurationFields'
import { createRecipientChecks, toRecipientLists, toRecipientTexts } from './recipients'

export interface ConfigurationForm extends SettingValues {
  bill?: BillConfig
}

export const toConfigurationForm = (stored: SettingValues): ConfigurationForm => ({
  ...toFieldValues(CONFIGURATION_FIELDS, stored),
  ...toRecipientTexts(stored),
  default_bill_charge: parseNumber(stored.default_bill_charge),
  bill: loadThreshold(stored.bill),
})

export function createConfigurationChecks(form: ConfigurationForm): Check[] {
  const hasReminderDay =
    form.auto_due_reminder_before_due_date || form.auto_due_reminder_first_day || form.auto_due_reminder_second_day
  return [
    ...createRecipientChecks(form),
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
    ...createThresholdChecks(form.bill?.bal_threshold),
  ]
}

/** Returns the stored record with the edits. It contains each list of recipients twice: as a list and as text. */
export function createConfigurationBody(
  stored: SettingValues,
  form: ConfigurationForm,
  edits: SettingValues,
): SettingValues {
  const lists = toRecipientLists(form)
  const record = {
    ...stored,
    ...replaceBooleans(1, 0, edits),
    ...lists,
    ...toRecipientTexts(lists),
    schd_comp_email_days: Math.max(0, parseNumber(form.schd_comp_email_days) ?? 0),
    flat_no_len: form.flat_no_len ?? 0,
    default_bill_charge: form.default_bill_charge,
    bill: form.bill ?? stored.bill,
  }
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value != null))
}
