// The five kinds of entry. The columns of their lists are in columns.ts, and their forms are in forms.ts.
import { LANG } from '@/common/language/texts'
import type { Entry, EntryForm } from './entry'
import {
  createExpensePosting,
  createOtherIncomePosting,
  createTaxPaymentPosting,
  createVendorBillPosting,
  createVendorPaymentPosting,
  type Posting,
} from './postings'

export type EntryKindName = 'expenses' | 'other-income' | 'vendor-bills' | 'vendor-payments' | 'tax-payments'

export interface EntryKind {
  /** The name of this kind on the payment server. */
  type: string
  heading: string
  /** The name of a single entry. */
  name: string
  /** The module whose rights are needed to edit or cancel an entry. */
  module: string
  /** The module's name in the warning about a missing right. Default: `name`. */
  moduleName?: string
  /** Shown before `other_remarks` in an opened row. */
  otherRemarksLabel: string
  createPosting: (form: EntryForm, stored?: Entry) => Posting
  /** The section that opens after a save. Default: the current section stays open. */
  sectionToOpenAfterSave?: EntryKindName
}

export const ENTRY_KINDS: Record<EntryKindName, EntryKind> = {
  expenses: {
    type: 'EXPENSE',
    heading: LANG.EXPENSES,
    name: LANG.EXPENSE,
    module: 'TARNS',
    moduleName: LANG.INCOME_EXPENSE,
    otherRemarksLabel: LANG.OTHER_REMARKS,
    createPosting: createExpensePosting,
  },
  'other-income': {
    type: 'NON-MEMBER-INCOME',
    heading: LANG.NON_MEMBER_INCOMES,
    name: LANG.NON_MEMBER_INCOME,
    module: 'NMIC',
    otherRemarksLabel: LANG.OTHER_REMARKS,
    createPosting: createOtherIncomePosting,
  },
  'vendor-bills': {
    type: 'VENDOR-BILL',
    heading: LANG.VENDOR_BILLS,
    name: LANG.VENDOR_BILL,
    module: 'VBIL',
    otherRemarksLabel: LANG.DESCRIPTION,
    createPosting: createVendorBillPosting,
  },
  'vendor-payments': {
    type: 'VENDOR-PAYMENT',
    heading: LANG.VENDOR_PAYMENTS,
    name: LANG.VENDOR_PAYMENT,
    module: 'VPMT',
    otherRemarksLabel: LANG.DESCRIPTION,
    createPosting: createVendorPaymentPosting,
    sectionToOpenAfterSave: 'vendor-bills',
  },
  'tax-payments': {
    type: 'TAX_TDS_PAYMENT',
    heading: LANG.TAX_TDS_PAYMENTS,
    name: LANG.TAX_TDS_PAYMENT,
    module: 'TPM',
    otherRemarksLabel: LANG.REMARKS,
    createPosting: createTaxPaymentPosting,
  },
}
