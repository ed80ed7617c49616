// The five kinds of entry. Their lists are in columns.ts, their forms in forms.ts.
import { LANG } from '@/common/language/texts'
import type { Entry, EntryForm } from './entry'
import { createExpensePosting, createOtherIncomePosting, createTaxPaymentPosting, createVendorBillPosting, createVendorPaymentPosting, type Posting } from './postings'

export type EntryKindName = 'expenses' | 'other-income' | 'vendor-bills' | 'vendor-payments' | 'tax-payments'

export interface EntryKind {
  /** As the payment server knows it. */
  type: string
  heading: string
  /** What one of them is called. */
  name: string
  /** The module whose rights it takes to edit and to cancel one. */
  module: string
  /** What a refusal of those rights calls it, where that is not its name. */
  moduleName?: string
  /** What an opened row calls the `other_remarks`. */
  remarksLabel: string
  createPosting: (form: EntryForm, stored?: Entry) => Posting
  /** The section to show after a save, where it is not its own. */
  nextSection?: EntryKindName
}

export const KINDS: Record<EntryKindName, EntryKind> = {
  expenses: {
    type: 'EXPENSE',
    heading: LANG.EXPENSES,
    name: LANG.EXPENSE,
    module: 'TARNS',
    moduleName: LANG.INCOME_EXPENSE,
    remarksLabel: LANG.OTHER_REMARKS,
    createPosting: createExpensePosting,
  },
  'other-income': {
    type: 'NON-MEMBER-INCOME',
    heading: LANG.NON_MEMBER_INCOMES,
    name: LANG.NON_MEMBER_INCOME,
    module: 'NMIC',
    remarksLabel: LANG.OTHER_REMARKS,
    createPosting: createOtherIncomePosting,
  },
  'vendor-bills': {
    type: 'VENDOR-BILL',
    heading: LANG.VENDOR_BILLS,
    name: LANG.VENDOR_BILL,
    module: 'VBIL',
    remarksLabel: LANG.DESCRIPTION,
    createPosting: createVendorBillPosting,
  },
  'vendor-payments': {
    type: 'VENDOR-PAYMENT',
    heading: LANG.VENDOR_PAYMENTS,
    name: LANG.VENDOR_PAYMENT,
    module: 'VPMT',
    remarksLabel: LANG.DESCRIPTION,
    createPosting: createVendorPaymentPosting,
    nextSection: 'vendor-bills',
  },
  'tax-payments': {
    type: 'TAX_TDS_PAYMENT',
    heading: LANG.TAX_TDS_PAYMENTS,
    name: LANG.TAX_TDS_PAYMENT,
    module: 'TPM',
    remarksLabel: LANG.REMARKS,
    createPosting: createTaxPaymentPosting,
  },
}
