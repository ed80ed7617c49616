/*
 * Starts the syncs that create ledger accounts or book bills and payments. Two tables hold the
 * label and request of each sync, and the controller's methods look them up by name. An account
 * sync asks for a category first and reloads the chart of accounts afterwards. An entry sync is
 * sent at once, but its reply needs a closer look, because it can report success and errors
 * together.
 */
import { BillService } from '@/admin/services/BillService'
import { PaymentService } from '@/admin/services/PaymentService'
import { DataService } from '@/common/http/DataService'
import { isSuccess, getReplyMessage, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { createCategoryField } from '../accounts/forms'
import { reloadChartOfAccounts } from '../chartOfAccounts'
import { LedgerService, WRITE_OPTIONS } from '../LedgerService'
import { Section } from '../Section'

/**
 * `body` holds the answers of the category prompt, for example `{ category: 'LIABILITIES' }`.
 * `satisfies` checks the entries but keeps their exact keys, which `syncAccount` uses as the type
 * of its names.
 */
export const ACCOUNT_SYNCS = {
  charges: { label: LANG.SYNC_CHARGE_ACCOUNTS, request: (body) => DataService.postRequest('syncchargeaccounts', body) },
  residents: {
    label: LANG.SYNC_RESIDENT_ACCOUNTS,
    request: (body) => DataService.postRequest('syncresidentaccounts', body),
  },
  gst: { label: LANG.CREATE_GST_ACCOUNTS, request: (body) => LedgerService.put('creategsttaxes', body) },
} satisfies Record<string, { label: string; request: (body: object) => Promise<ApiReply> }>

export const ENTRY_SYNCS = {
  payments: { label: LANG.SYNC_PAYMENTS, request: PaymentService.syncToAccount, getSuccessText: getReplyMessage },
  bills: {
    label: LANG.SYNC_BILLS,
    request: BillService.syncToAccount,
    getSuccessText: (reply: ApiReply) => `${reply.status}${getReplyMessage(reply) ?? ''}`,
  },
}

/** If some entries could not be booked, the reply has the status "success", but also contains errors. */
const getErrorFields = (reply: ApiReply) => (reply.data ?? {}) as { errors?: unknown; error?: { message?: string }[] }

function getReplyAndErrorMessages(reply: ApiReply): string[] {
  // The reply's own message comes first, followed by one line for each error, such as "Partly
  // synced", "R-1" and "R-2". Entries without a message are dropped below.
  const lines = [reply, ...Object.values(getErrorFields(reply).error ?? [])].map(getReplyMessage)
  return lines.filter((line) => line !== undefined)
}

/** Updates the ledger from billing and payments. */
export class SyncController extends Section {
  async syncAccount(name: keyof typeof ACCOUNT_SYNCS): Promise<void> {
    const { label, request } = ACCOUNT_SYNCS[name]
    const answers = await openPrompt({ heading: label, fields: { category: createCategoryField() } })
    // A cancelled prompt sends nothing, and a failed write skips the reload, so the chart is
    // fetched again only after an accepted sync.
    if (answers && (await this.sendWrite(name, () => request(answers), WRITE_OPTIONS))) await reloadChartOfAccounts()
  }

  async syncBillsOrPayments(name: keyof typeof ENTRY_SYNCS): Promise<void> {
    const { request, getSuccessText } = ENTRY_SYNCS[name]
    // A reply with `errors: 2` counts as failed even if its status is success, while 0 or a
    // missing count is accepted.
    const isAccepted = (reply: ApiReply) => isSuccess(reply) && !getErrorFields(reply).errors
    await this.sendWrite(name, request, {
      ...WRITE_OPTIONS,
      isAccepted,
      successText: getSuccessText,
      failureText: getReplyAndErrorMessages,
    })
  }
}
