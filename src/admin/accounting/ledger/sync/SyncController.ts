import { BillService } from '@/admin/services/BillService'
import { PaymentService } from '@/admin/services/PaymentService'
import { DataService } from '@/common/http/DataService'
import { isSuccess, getReplyMessage, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { categoryField } from '../accounts/forms'
import { reloadChart } from '../chart'
import { LedgerService, SAVED } from '../LedgerService'
import { Section } from '../Section'

export const ACCOUNT_SYNCS = {
  charges: { label: LANG.SYNC_CHARGE_ACCOUNTS, request: (body) => DataService.postRequest('syncchargeaccounts', body) },
  residents: {
    label: LANG.SYNC_RESIDENT_ACCOUNTS,
    request: (body) => DataService.postRequest('syncresidentaccounts', body),
  },
  gst: { label: LANG.CREATE_GST_ACCOUNTS, request: (body) => LedgerService.put('creategsttaxes', body) },
} satisfies Record<string, { label: string; request: (body: object) => Promise<ApiReply> }>

export const ENTRY_SYNCS = {
  payments: { label: LANG.SYNC_PAYMENTS, request: PaymentService.syncToAccount, success: getReplyMessage },
  bills: {
    label: LANG.SYNC_BILLS,
    request: BillService.syncToAccount,
    success: (reply: ApiReply) => `${reply.status}${getReplyMessage(reply) ?? ''}`,
  },
}

/** A sync answers "success" also when it could not book some entries. */
const problemsOf = (reply: ApiReply) => (reply.data ?? {}) as { errors?: unknown; error?: { message?: string }[] }

function failureOf(reply: ApiReply): string[] {
  const lines = [reply, ...Object.values(problemsOf(reply).error ?? [])].map(getReplyMessage)
  return lines.filter((line) => line !== undefined)
}

/** Has the services bring the ledger up to date from billing and payments. `busy(name)` tells which sync runs. */
export class SyncController extends Section {
  async syncAccount(name: keyof typeof ACCOUNT_SYNCS): Promise<void> {
    const { label, request } = ACCOUNT_SYNCS[name]
    const chosen = await askQuestion({ heading: label, fields: { category: categoryField() } })
    if (chosen && (await this.sendWrite(name, () => request(chosen), SAVED))) await reloadChart()
  }

  async syncEntries(name: keyof typeof ENTRY_SYNCS): Promise<void> {
    const { request, success } = ENTRY_SYNCS[name]
    const accepted = (reply: ApiReply) => isSuccess(reply) && !problemsOf(reply).errors
    await this.sendWrite(name, request, {
      ...SAVED,
      isAccepted: accepted,
      successText: success,
      failureText: failureOf,
    })
  }
}
