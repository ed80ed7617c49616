import { LANG } from '@/common/language/texts'
import type { Choice } from '@/common/ui/dialogs/ask'

/** The service stores these keys, so they are the same in every language. */
export const TEMPLATE_TYPE_LABELS = {
  View: LANG.VIEW,
  SMS: LANG.SMS,
  Email: LANG.EMAIL,
  PAYMENT_RECEIPT_FORMAT: LANG.PAYMENT_RECEIPT,
  DEBIT_CREDIT: LANG.DEBIT_CREDIT_NOTE,
  PAYMENT_REPORT_HEADER: LANG.PAYMENT_REPORT_HEADER_NAME,
}

export type TemplateType = keyof typeof TEMPLATE_TYPE_LABELS

export const getTemplateTypeLabel = (type = '') => TEMPLATE_TYPE_LABELS[type as TemplateType] ?? type

/** The types that the template form offers. If the template has another type, the form offers that too. */
export function templateTypes(storedType?: string): Choice[] {
  const types = new Set(['View', 'SMS', 'Email', 'PAYMENT_REPORT_HEADER', ...(storedType ? [storedType] : [])])
  return [...types].map((value) => ({ value, label: getTemplateTypeLabel(value) }))
}

/** The purposes for which a bill plan has a template, each with the type of that template. */
export const PLAN_PURPOSES = [
  { action: 'BILL_FORMAT', type: 'View', label: LANG.BILL_FORMATE },
  { action: 'BILL_SMS', type: 'SMS', label: `${LANG.BILL}: ${LANG.SMS}` },
  { action: 'BILL_EMAIL', type: 'Email', label: `${LANG.BILL}: ${LANG.EMAIL}` },
  { action: 'BILL_DUE_SMS', type: 'SMS', label: `${LANG.DUE_REMINDER}: ${LANG.SMS}` },
  { action: 'BILL_DUE_EMAIL', type: 'Email', label: `${LANG.DUE_REMINDER}: ${LANG.EMAIL}` },
] as const

/** The `sub_action` of a `PaymentTemplateLink`, for each type of payment document. */
export const SUB_ACTION_BY_DOCUMENT_TYPE = {
  PAYMENT_RECEIPT_FORMAT: 'PAYMENT',
  DEBIT_CREDIT: 'DEBIT_CREDIT',
  PAYMENT_REPORT_HEADER: 'PAYMENT_REPORT_HEADER',
}

export type DocumentType = keyof typeof SUB_ACTION_BY_DOCUMENT_TYPE
