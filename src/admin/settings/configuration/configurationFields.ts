// The fields for the society's configuration, grouped by section and heading.
import { charges } from '@/admin/books/charge'
import { LANG } from '@/common/language/texts'
import type { Field, Fields } from '@/common/ui/inputs/fields'
import { createCheckboxField } from '../settingsEntries'
import type { Section } from '../sections'

const createRecipientsField = (label: string, hint: string): Field => ({ type: 'text', label, hint, wide: true })
const createNumberField = (label: string, hint?: string): Field => ({ type: 'number', label, hint })
const createReminderDayField = (label: string, hint: string): Field => ({
  ...createNumberField(label, hint),
  isVisible: (form) => form.auto_due_reminder,
})

/** The 31st is not offered, because many months have only 30 days. */
const datesDebit = Array.from({ length: 30 }, (_, n) => ({ value: n + 1, label: String(n + 1) }))

const COMPLAINT_RULES: Fields = {
  complaint_auto_assign: createCheckboxField(LANG.AUTO_ASSIGN_FEATURE_FOR_COMPLAINT),
  auto_status_update: createCheckboxField(LANG.AUTO_STATUS_UPDATE),
  sms_to_supervisor: createCheckboxField(LANG.SMS_TO_SUPERVISIOR),
  auto_send_escalated_complaint: createCheckboxField(LANG.AUTO_SEND_ESCALATED_COMPLAINT),
  otp_verification: createCheckboxField(LANG.OTP_VERIFICATION),
  force_close_with_otp: createCheckboxField(LANG.CLOSED_COMPLAINT_FORCELY_WITH_OTP),
  closed_com_job_card: createCheckboxField(LANG.CREATE_UPDATE_CLOSED_COMPLAINT),
  other_sub_category: createCheckboxField(LANG.DISABLE_OTHER_SUB_CATEGORY),
  show_handover_date: createCheckboxField(LANG.SHOW_HANDOVER_DATE),
  hide_cluster: createCheckboxField(LANG.HIDE_CLUSTER_SELECT_BOX),
  complaint_sequence: createCheckboxField(LANG.GENERATE_COMPLAINT_SEQUENCE_NO),
  complaint_inventory: createCheckboxField(LANG.INTEGRATE_COMPALINT_AND_INVENTORY),
  reopen_complaint: createCheckboxField(LANG.ENABLE_REOPEN_COMPLAINT),
  restrict_reopen_hours: {
    ...createNumberField(LANG.RESTRICT_REOPEN_CLOSED_COMPLAINT, LANG.CLOSED_COMAPLINT_SETTING_TOOLTIP),
    placeholder: '-1',
    wide: true,
  },
}

const COMPLAINT_REPORTS: Fields = {
  custom_sms_add_comp_arr: createRecipientsField(
    LANG.ADD_COMPLAINT_ALERTS_SMS,
    LANG.YOU_CAN_ADD_MULTIPLE_PHONE_NMBERS_COMA,
  ),
  complaint_report_emails_arr: createRecipientsField(
    LANG.COMPLAINT_REPORTING_EMAILS,
    LANG.COMPLAINT_REPORTING_EMAILS_TOOLTIP,
  ),
  schd_comp_email_arr: createRecipientsField(
    LANG.SCHEDULE_COMPLAINT_REPORTING_EMAILS,
    LANG.SCHEDULE_COMPLAINT_REPORTING_EMAILS_TOOLTIP,
  ),
  schd_comp_email_days: {
    ...createNumberField(
      LANG.ADVANCE_SCHEDULE_COMPLAINT_REPORTING_DAYS,
      LANG.ADVANCE_SCHEDULE_COMPLAINT_REPORTING_DAYS_TOOLTIP,
    ),
    wide: true,
  },
}

const GENERAL: Fields = {
  flat_no_len: createNumberField(LANG.FLAT_NO_LENGTH, LANG.FLAT_NO_CHARCTERS_TOOLTIP),
  society_area: createNumberField(LANG.SOCIETY_AREA_IN_SQFT),
  min_sms_balance: createNumberField(LANG.MIN_SMS_CREDIT_BALANCE_TO_SEND_ALERT),
  notification_to_tenants: {
    ...createCheckboxField(LANG.NOTIFICATION_TO_TENANTS, LANG.NOTIFICATION_TO_TENANT_TOOLTIP),
    wide: true,
  },
  meter_app_switch: {
    ...createCheckboxField(LANG.ENABLE_METER_APP_SWITCH_FOR_SOCIETY, LANG.RESIDENT_ADMIN_PAYMENT_TOOLTIP),
    wide: true,
  },
}

const PANIC_ALERT: Fields = {
  panic_phone_arr: createRecipientsField(LANG.ADD_PAINC_PHONE_NUMBERS, LANG.PANIC_SMS_WILL_TOOLTIP),
  panic_email_arr: createRecipientsField(LANG.ADD_PANIC_EMAILS, LANG.PANIC_EMAILS_WILL_BE_SENT_TOOLTIP),
  disable_vms_panic_alert: createCheckboxField(LANG.DISABEL_VMS_PANIC_ALERT),
}

const REPORTS: Fields = {
  vms_report_emails_arr: createRecipientsField(LANG.VISITOR_REPORTING_EMAILS, LANG.VISITOR_REPORTING_EMAILS_TOOLTIP),
  attendance_report_emails_arr: createRecipientsField(
    LANG.ATTENDANCE_REPORT_EMAILS,
    LANG.ATTENDANCE_REPORT_EMAILS_TOOLTIP,
  ),
}

const CHARGE_AND_ROUNDING: Fields = {
  default_bill_charge: { type: 'choice', label: LANG.SELECT_DEFAULT_CHARGE, choices: () => charges.choices },
  bill_round: createNumberField(LANG.ROUND_OFF),
  bill_round_total: createNumberField(LANG.ROUND_OFF_TOTAL),
}

const BILL_RULES: Fields = {
  restrict_bill_skip: createCheckboxField(LANG.RESTRICT_BILL_SKIP),
  ignore_previous_tax: createCheckboxField(LANG.IGNORE_PREVIOUS_TAX),
  consider_reading_from_meter: createCheckboxField(LANG.CONSIDER_READING_FROM_METER),
  consider_accumulated_arrear: createCheckboxField(LANG.CONSIDER_ACCUMULATED_ARREAR),
  multi_meter: createCheckboxField(LANG.ENABLE_MUTIPLE_METERING),
  is_advance_bill: createCheckboxField(LANG.IS_ADVANCE_BILL),
  bounce_interest: createCheckboxField(LANG.CALCULTE_BOUNCE_INTREST),
  compound_interest: createCheckboxField(LANG.ENABLE_COMPOND_INTREST),
  all_payments_for_first_bill: createCheckboxField(LANG.CONSIDER_ALL_PAYMENT_FOR_FIRST_BILL),
  parking_data: createCheckboxField(LANG.ENABLE_PARKING_DATA),
}

const AUTO_DEBIT: Fields = {
  bill_auto_debit: { ...createCheckboxField(LANG.AUTO_DEBIT_FOR_BILL_CHARGES), wide: true },
  bill_auto_debit_date: {
    type: 'choice',
    label: LANG.DATE_FOR_AUTO_DEBIT,
    choices: datesDebit,
    isVisible: (form) => form.bill_auto_debit,
  },
}

const DUE_REMINDER: Fields = {
  auto_due_reminder: { ...createCheckboxField(LANG.AUTO_DUE_REMINDER), wide: true },
  auto_due_reminder_before_due_date: createReminderDayField(
    LANG.DAYS_BEFORE_BILL_DUE,
    LANG.DAYS_BEFORE_BLL_DUE_TOOLTIP,
  ),
  auto_due_reminder_first_day: createReminderDayField(LANG.FIRST_DAY, LANG.DAY_PAYMENT_MESSAGE_TOOLTIP),
  auto_due_reminder_second_day: createReminderDayField(LANG.SECOND_DAY, LANG.DAY_PAYMENT_MESSAGE_TOOLTIP),
  due_reminder_alternate: { ...createCheckboxField(LANG.DUE_REMINDER_ALTERNATE), wide: true },
  due_reminder_to_tenant: { ...createCheckboxField(LANG.SEND_PAYMENT_DUE_REMINDER_EMAIL_PHONE), wide: true },
}

export const SECTION_FIELD_GROUPS = {
  complaint: [
    { heading: LANG.COMPLAINT, fields: COMPLAINT_RULES },
    { heading: LANG.ALERTS_AND_REPORTS, fields: COMPLAINT_REPORTS },
  ],
  society: [
    { heading: LANG.GENERAL, fields: GENERAL },
    { heading: LANG.PANIC_ALERT, fields: PANIC_ALERT },
    { heading: LANG.REPORTS, fields: REPORTS },
  ],
  billing: [
    { heading: LANG.CHARGE, fields: CHARGE_AND_ROUNDING },
    { heading: LANG.AUTO_DEBIT, fields: AUTO_DEBIT },
    { heading: LANG.DUE_REMINDER, fields: DUE_REMINDER },
    { heading: LANG.BILL, fields: BILL_RULES },
  ],
}

export function getFieldSection(field: string): Section {
  const sections = Object.keys(SECTION_FIELD_GROUPS) as (keyof typeof SECTION_FIELD_GROUPS)[]
  return sections.find((section) => SECTION_FIELD_GROUPS[section].some(({ fields }) => field in fields)) ?? 'threshold'
}

export const CONFIGURATION_FIELDS: Fields = Object.assign(
  {},
  ...Object.values(SECTION_FIELD_GROUPS).flatMap((groups) => groups.map(({ fields }) => fields)),
)
