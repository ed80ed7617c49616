import { Check, X } from 'lucide'
import { LANG } from '@/common/language/texts'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { isSavedReply } from '@/vantix/frame/askAndSave'
import { PurchaseRequestService } from '../api/PurchaseRequestService'
import { createActionWithDialog, createCancelAction, COMMENT_ACTION } from '../list/actions'
import {
  CREATED_BY_COLUMN,
  createDateColumn,
  DATE_TIME_FORMAT,
  createEmployeeColumn,
  VENDOR_COLUMN,
} from '../list/columns'
import { getLastUpdate } from '../list/purchaseRecord'
import type { DocumentKind } from '../list/documentKind'
import type { DocumentAction, ListOptions, RowAction } from '../list/PurchaseListController'
import type { ApproveCallback } from './AddPurchaseRequestController'

export const REQUEST_KIND: DocumentKind = {
  heading: LANG.PURCHASE_REQUEST,
  nameColumnLabel: LANG.REQUEST,
  searchLabel: LANG.SEARCH_PR,
  columns: [
    createEmployeeColumn(LANG.REQUESTEE, ({ requesterId }) => requesterId),
    CREATED_BY_COLUMN,
    VENDOR_COLUMN,
    createDateColumn(LANG.LAST_UPDATED, getLastUpdate, DATE_TIME_FORMAT),
  ],
  getExpectedDate: (head) => head['Expected Delivery'],

  loadPage: PurchaseRequestService.getAllPurchaseRequest,
  loadByStatus: PurchaseRequestService.filterPrByStatus,
  getExtraFields: (record) => ({ Requestee: record.requesterId, 'Last Updated': getLastUpdate(record) }),
  changeStatus: PurchaseRequestService.updateRequestStatus,
  isStatusChanged: isSavedReply,
  addComment: PurchaseRequestService.addRequestComment,
  addHistory: (entry, pr_uuid) => PurchaseRequestService.createPrHistory({ ...entry, pr_uuid }),
}

const loadRequestDialog = () => import('./RequestDialog.vue')

const APPROVAL: DocumentAction = { heading: LANG.APPROVE_REQUEST, newStatus: 'APPROVED', userIdField: 'approved_by' }

const APPROVE_ACTION: RowAction = {
  label: LANG.APPROVE,
  icon: Check,
  async run(list, row) {
    const request = await list.reloadRecord(row, true)
    const approve: ApproveCallback = (saveEdits) => list.confirmAndPerform(APPROVAL, row, saveEdits)
    if (request) await openDialog(loadRequestDialog, { request, approve }, { size: 'xl' })
  },
}

export const REJECT_ACTION = createActionWithDialog(LANG.REJECT, X, {
  heading: LANG.REJECT_REQUEST,
  newStatus: 'REJECTED',
  userIdField: 'rejected_by',
  isDangerous: true,
})

export const CANCEL_ACTION = createCancelAction(LANG.CANCEL_REQUEST)

export const ALL_REQUESTS_LIST_OPTIONS: ListOptions = {
  documentKind: REQUEST_KIND,
  loadPage: REQUEST_KIND.loadPage,
  filterStatuses: ['NEW', 'APPROVED', 'CANCELLED', 'REJECTED'],
  rowActions: [APPROVE_ACTION, REJECT_ACTION, CANCEL_ACTION, COMMENT_ACTION],
  addButtonOptions: {
    label: LANG.REQUEST,
    run: async (list) => (await openDialog(loadRequestDialog, {}, { size: 'xl' })) && list.reload(),
  },
  canOpenRows: true,
}

/** The person's own purchase requests. But if the list is filtered by status, it contains the requests of all users. */
export const OWN_REQUESTS_LIST_OPTIONS: ListOptions = {
  ...ALL_REQUESTS_LIST_OPTIONS,
  loadPage: PurchaseRequestService.getUserPurchaseRequest,
  rowActions: [CANCEL_ACTION, COMMENT_ACTION],
}
