// The lists about one unit: how each is requested and displayed.
import { getCurrentTotal, type Bill } from '@/admin/books/bill'
import type { Payment } from '@/admin/books/payment'
import { loadPayments } from '@/admin/books/paymentRequests'
import { getPlanName } from '@/admin/books/usablePlans'
import { showBill } from '@/admin/documents/bill/showBill'
import { showReceipt } from '@/admin/documents/receipt/showReceipt'
import { getRelationLabel, type Member } from '@/admin/customers/family/memberRecord'
import { STAFF_COLUMNS } from '@/admin/security/household-staff/staffMember'
import { RESIDENT_READING_COLUMNS } from '@/admin/meters/readingRecord'
import { UnitMeterService } from '@/admin/meters/UnitMeterService'
import type { Tenant } from '@/admin/customers/units/tenant/tenantRecord'
import { encodedPath, toWebAddress } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { replaceErrorByEmptyList } from '@/common/http/reply'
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
  /** Set this if `request` uses `LATEST_ROWS_QUERY`. The screen then says that older rows may be missing. */
  showsLatestOnly?: true
  onOpen?: (row: Row) => unknown
}

/** Only for TypeScript: checks a section with its own row type, and returns it as a general `Section`. */
const toGenericSection = <Row>(entry: Section<Row>) => entry as unknown as Section

export const LATEST_ROWS_QUERY = { per_page: 20, page_no: 1 }

const getPlanNameOfRow = ({ bill_type }: Pick<Payment, 'bill_type'>) => getPlanName(bill_type)

const NAME_AND_PHONE_COLUMNS = [
  { key: 'name', label: LANG.NAME },
  { key: 'phone_no', label: LANG.MOBILE_NO },
] as const

export const SECTIONS = {
  bills: toGenericSection<Bill>({
    label: LANG.BILLS,
    request: ({ flat_no }) => DataService.getRequest(encodedPath`getBillsByFlat/${flat_no}`, { page_no: 3 }),
    columns: [
      { key: 'bill_no', label: LANG.BILL_NO },
      { key: 'bill_type', label: LANG.BILL_PLAN, text: getPlanNameOfRow },
      dateColumn('bill_date', LANG.DATE),
      dateColumn('bill_due_date', LANG.DUE_DATE),
      amountColumn<Bill>('total', LANG.AMOUNT, getCurrentTotal),
    ],
    empty: LANG.NO_RECORD_FOUND,
    onOpen: ({ id }) => showBill(id),
  }),
  payments: toGenericSection<Payment>({
    label: LANG.PAYMENTS,
    // With `flat_no` alone, a search for A-101 would also find the payments of A-1011.
    request: ({ flat_no }) => loadPayments({ flat_no, flat_no_x: flat_no, ...LATEST_ROWS_QUERY }),
    columns: [
      dateColumn('transaction_date_time', LANG.DATE),
      { key: 'bill_type', label: LANG.BILL_PLAN, text: getPlanNameOfRow },
      { key: 'mode', label: LANG.MODE },
      amountColumn('amount', LANG.AMOUNT),
      { key: 'remarks', label: LANG.REMARKS, wide: true },
    ],
    empty: LANG.NO_RECORD_FOUND,
    showsLatestOnly: true,
    onOpen: ({ id }) => showReceipt(id),
  }),
  readings: toGenericSection({
    label: LANG.METER_READIGS,
    request: ({ flat_no }) => UnitMeterService.loadReadings({ unit_no: flat_no }, LATEST_ROWS_QUERY),
    columns: RESIDENT_READING_COLUMNS,
    empty: LANG.NO_READING_FOUND,
    showsLatestOnly: true,
  }),
  members: toGenericSection<Member>({
    label: LANG.FAMILY_MEMBERS,
    request: ({ id }) =>
      replaceErrorByEmptyList(DataService.getRequest(DataService.societyIdPath(encodedPath`${id}/members`))),
    columns: [
      ...NAME_AND_PHONE_COLUMNS,
      { key: 'relation', label: LANG.RELATION, text: ({ relation }) => getRelationLabel(relation) },
      { key: 'email', label: LANG.EMAIL, wide: true },
    ],
    empty: LANG.NO_MEMBER_FOUND,
  }),
  staffs: toGenericSection({
    label: LANG.STAFF,
    request: ({ id }) => DataService.getVMSRequest(DataService.societyPath(encodedPath`${id}/staffs`)),
    columns: STAFF_COLUMNS,
    empty: LANG.NO_STAFF_FOUND,
  }),
  tenants: toGenericSection<Tenant>({
    label: LANG.TENANT_HISTORY,
    request: ({ flat_no }) => replaceErrorByEmptyList(DataService.getRequest('tenanthistory', { flat_no })),
    columns: [
      ...NAME_AND_PHONE_COLUMNS,
      dateColumn('move_in', LANG.MOVE_IN_DATE),
      dateColumn('move_out', LANG.MOVE_OUT_DATE),
    ],
    empty: LANG.NO_TENANT_HISTORY_FOUND,
  }),
  owners: toGenericSection<{ name?: string; phone_no?: string; transfer_date?: string }>({
    label: LANG.OWNER_TRANSFER_HISTORY,
    request: ({ flat_no }) =>
      replaceErrorByEmptyList(DataService.getRequest(encodedPath`getUsersTransferData/${flat_no}`)),
    columns: [...NAME_AND_PHONE_COLUMNS, dateColumn('transfer_date', LANG.TRANSFER_DATE)],
    empty: LANG.NO_OWNER_HISTORY_FOUND,
  }),
  documents: toGenericSection<{ name?: string; url?: string; created_at?: string }>({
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
