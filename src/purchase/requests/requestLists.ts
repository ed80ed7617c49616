import { Check, X } from 'lucide'
import { LANG } from '@/common/language/texts'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { isSavedReply } from '@/vantix/frame/askAndStore'
import { PurchaseRequestService } from '../api/PurchaseRequestService'
import { createConfirmedAction, createCancelAction, COMMENT } from '../list/actions'
import { CREATED_BY, createDateColumn, MOMENT, createPersonColumn, VENDOR } from '../list/columns'
import { getLastUpdate } from '../list/entry'
import type { DocumentKind } from '../list/kinds'
import type { Action, ListKind, RowAction } from '../list/PurchaseListController'
import type { Approval } from './AddPurchaseRequestController'

export const REQUESTS: DocumentKind = {
  heading: LANG.PURCHASE_REQUEST,
  noun: LANG.REQUEST,
  search: LANG.SEARCH_PR,
  columns: [
    createPersonColumn(LANG.REQUESTEE, ({ requestee }) => requestee),
    CREATED_BY,
    VENDOR,
    createDateColumn(LANG.LAST_UPDATED, getLastUpdate, MOMENT),
  ],
  expected: (head) => head['Expected Delivery'],

  all: PurchaseRequestService.getAllPurchaseRequest,
  byStatus: PurchaseRequestService.filterPrByStatus,
  carried: (entry) => ({ Requestee: entry.requestee, 'Last Updated': getLastUpdate(entry) }),
  changeStatus: PurchaseRequestService.updateRequestStatus,
  isChanged: isSavedReply,
  addComment: PurchaseRequestService.addRequestComment,
  addHistory: (entry, pr_uuid) => PurchaseRequestService.createPrHistory({ ...entry, pr_uuid }),
}

const requestDialog = () => import('./RequestDialog.vue')

const APPROVAL: Action = { heading: LANG.APPROVE_REQUEST, to: 'APPROVED', by: 'approved_by' }

const APPROVE: RowAction = {
  label: LANG.APPROVE,
  icon: Check,
  async run(list, row) {
    const request = await list.loadWholeEntry(row, true)
    const approve: Approval = (saveEdits) => list.confirm(APPROVAL, row, saveEdits)
    if (request) await openDialog(requestDialog, { request, approve }, { size: 'xl' })
  },
}

export const REJECT = createConfirmedAction(LANG.REJECT, X, {
  heading: LANG.REJECT_REQUEST,
  to: 'REJECTED',
  by: 'rejected_by',
  danger: true,
})

export const CANCEL = createCancelAction(LANG.CANCEL_REQUEST)

export const ALL_REQUESTS: ListKind = {
  of: REQUESTS,
  page: REQUESTS.all,
  statuses: ['NEW', 'APPROVED', 'CANCELLED', 'REJECTED'],
  actions: [APPROVE, REJECT, CANCEL, COMMENT],
  add: {
    label: LANG.REQUEST,
    run: async (list) => (await openDialog(requestDialog, {}, { size: 'xl' })) && list.reload(),
  },
  opens: true,
}

/** The stock app's list of the user's own requests. Narrowed to a status, it lists everybody's. */
export const OWN_REQUESTS: ListKind = {
  ...ALL_REQUESTS,
  page: PurchaseRequestService.getUserPurchaseRequest,
  actions: [CANCEL, COMMENT],
}
