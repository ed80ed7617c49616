// The lists about one unit: how each is asked for, and how it is shown.
import { getCurrentTotal, type Bill } from '@/admin/books/bill'
import type { Payment } from '@/admin/books/payment'
import { loadPayments } from '@/admin/books/paymentRequests'
import { getPlanName } from '@/admin/books/usablePlans'
import { showBill } from '@/admin/documents/bill/showBill'
import { showReceipt } from '@/admin/documents/receipt/showReceipt'
import { getRelationLabel, type Member } from '@/admin/customers/family/memberRecord'
import { STAFF_COLUMNS } from '@/admin/security/household-staff/staffMember'
import { RESIDENT_READING_COLUMNS } from '@/admin/meters/readingRecord'
import { UnitMeter } from '@/admin/meters/UnitMeter'
import type { Tenant } from '@/admin/customers/units/tenant/tenantRecord'
import { encodedPath, toWebAddress } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { errorAsEmptyList } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getSignedInUser } from '@/common/session/session'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import { dateColumn, type Column } from '@/common/ui/lists/Column'

export interface UnitKey {
  id: number
  flat_no: string
}

export interface Section<Row = object> {
  label: string
  request: (unit: UnitKey) => Promise<unknown>
  columns: readonly Column<Row>[]
  empty: string
  /** The service is asked for the newest rows only. */
  isLatest?: true
  open?: (row: Row) => unknown
}

/** Each entry is checked against its own rows; the screen treats them all alike. */
const section = <Row>(entry: Section<Row>) => entry as unknown as Section

export const LATEST = { per_page: 20, page_no: 1 }

const planName = ({ bill_type }: Pick<Payment, 'bill_type'>) => getPlanName(bill_type)

const NAME_AND_PHONE = [
  { key: 'name', label: LANG.NAME },
  { key: 'phone_no', label: LANG.MOBILE_NO },
] as const

export const SECTIONS = {
  bills: section<Bill>({
    label: LANG.BILLS,
    request: ({ flat_no }) => DataService.getRequest(encodedPath`getBillsByFlat/${flat_no}`, { page_no: 3 }),
    columns: [
      { key: 'bill_no', label: LANG.BILL_NO },
      { key: 'bill_type', label: LANG.BILL_PLAN, text: planName },
      dateColumn('bill_date', LANG.DATE),
      dateColumn('bill_due_date', LANG.DUE_DATE),
      amountColumn<Bill>('total', LANG.AMOUNT, getCurrentTotal),
    ],
    empty: LANG.NO_RECORD_FOUND,
    open: ({ id }) => showBill(id),
  }),
  payments: section<Payment>({
    label: LANG.PAYMENTS,
    // `flat_no` alone would also find the payments of A-1011 for A-101.
    request: ({ flat_no }) => loadPayments({ flat_no, flat_no_x: flat_no, ...LATEST }),
    columns: [
      dateColumn('transaction_date_time', LANG.DATE),
      { key: 'bill_type', label: LANG.BILL_PLAN, text: planName },
      { key: 'mode', label: LANG.MODE },
      amountColumn('amount', LANG.AMOUNT),
      { key: 'remarks', label: LANG.REMARKS, wide: true },
    ],
    empty: LANG.NO_RECORD_FOUND,
    isLatest: true,
    open: ({ id }) => showReceipt(id),
  }),
  readings: section({
    label: LANG.METER_READIGS,
    request: ({ flat_no }) => UnitMeter.loadReadings({ unit_no: flat_no }, LATEST),
    columns: RESIDENT_READING_COLUMNS,
    empty: LANG.NO_READING_FOUND,
    isLatest: true,
  }),
  members: section<Member>({
    label: LANG.FAMILY_MEMBERS,
    request: ({ id }) =>
      errorAsEmptyList(DataService.getRequest(DataService.societyIdPath(encodedPath`${id}/members`))),
    columns: [
      ...NAME_AND_PHONE,
      { key: 'relation', label: LANG.RELATION, text: ({ relation }) => getRelationLabel(relation) },
      { key: 'email', label: LANG.EMAIL, wide: true },
    ],
    empty: LANG.NO_MEMBER_FOUND,
  }),
  staffs: section({
    label: LANG.STAFF,
    request: ({ id }) => DataService.getVMSRequest(DataService.societyPath(encodedPath`${id}/staffs`)),
    columns: STAFF_COLUMNS,
    empty: LANG.NO_STAFF_FOUND,
  }),
  tenants: section<Tenant>({
    label: LANG.TENANT_HISTORY,
    request: ({ flat_no }) => errorAsEmptyList(DataService.getRequest('tenanthistory', { flat_no })),
    columns: [...NAME_AND_PHONE, dateColumn('move_in', LANG.MOVE_IN_DATE), dateColumn('move_out', LANG.MOVE_OUT_DATE)],
    empty: LANG.NO_TENANT_HISTORY_FOUND,
  }),
  owners: section<{ name?: string; phone_no?: string; transfer_date?: string }>({
    label: LANG.OWNER_TRANSFER_HISTORY,
    request: ({ flat_no }) => errorAsEmptyList(DataService.getRequest(encodedPath`getUsersTransferData/${flat_no}`)),
    columns: [...NAME_AND_PHONE, dateColumn('transfer_date', LANG.TRANSFER_DATE)],
    empty: LANG.NO_OWNER_HISTORY_FOUND,
  }),
  documents: section<{ name?: string; url?: string; created_at?: string }>({
    label: LANG.DOCUMENTS,
    request: ({ flat_no }) =>
      DataService.getDRSRequest(encodedPath`unitDocument/${getSignedInUser().societyId}/${flat_no}`),
    columns: [
      { key: 'name', label: LANG.NAME, href: ({ url }) => toWebAddress(url) },
      dateColumn('created_at', LANG.DATE),
    ],
    empty: LANG.NO_DOCUMENT_FOUND,
  }),
}

export type SectionKey = keyof typeof SECTIONS

export const isSection = (key: string): key is SectionKey => Object.hasOwn(SECTIONS, key)
