import { LANG } from '@/common/language/texts'
import type { Choice } from '@/common/ui/dialogs/ask'

/** The codes are stored as they stand here, whatever the language. */
export const TYPE_LABELS = {
  View: LANG.VIEW,
  SMS: LANG.SMS,
  Email: LANG.EMAIL,
  PAYMENT_RECEIPT_FORMAT: LANG.PAYMENT_RECEIPT,
  DEBIT_CREDIT: LANG.DEBIT_CREDIT_NOTE,
  PAYMENT_REPORT_HEADER: LANG.PAYMENT_REPORT_HEADER_NAME,
}

export type TemplateType = keyof typeof TYPE_LABELS

export const typeLabel = (type = '') => TYPE_LABELS[type as TemplateType] ?? type

/** What the form offers. A template of another type keeps it. */
export function templateTypes(own?: string): Choice[] {
  const offered = new Set(['View', 'SMS', 'Email', 'PAYMENT_REPORT_HEADER', ...(own ? [own] : [])])
  return [...offered].map((value) => ({ value, label: typeLabel(value) }))
}

/** What a bill plan has a template for, each with the type that serves it. */
export const PLAN_PURPOSES = [
  { action: 'BILL_FORMAT', type: 'View', label: LANG.BILL_FORMATE },
  { action: 'BILL_SMS', type: 'SMS', label: `${LANG.BILL}: ${LANG.SMS}` },
  { action: 'BILL_EMAIL', type: 'Email', label: `${LANG.BILL}: ${LANG.EMAIL}` },
  { action: 'BILL_DUE_SMS', type: 'SMS', label: `${LANG.DUE_REMINDER}: ${LANG.SMS}` },
  { action: 'BILL_DUE_EMAIL', type: 'Email', label: `${LANG.DUE_REMINDER}: ${LANG.EMAIL}` },
] as const

/** The documents of payments: by their type, the sub-action under which a plan maps them. */
export const SUB_ACTIONS = {
  PAYMENT_RECEIPT_FORMAT: 'PAYMENT',
  DEBIT_CREDIT: 'DEBIT_CREDIT',
  PAYMENT_REPORT_HEADER: 'PAYMENT_REPORT_HEADER',
}

export type DocumentType = keyof typeof SUB_ACTIONS
