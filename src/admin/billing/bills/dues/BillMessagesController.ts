/*
 * Sends bill messages to residents or opens a preview of them. The recipients come from the page's
 * form or from a single bill, and both ways end in `sendOrPreview`. It validates the recipients,
 * builds one body and then chooses between the preview window and the write. If the service
 * answers with a warning, the person is asked, and the confirmed request repeats the body with
 * `force_tower` set to 1.
 */
import type { Bill } from '@/admin/books/bill'
import type { BillingMonth } from '@/common/format/billingMonths'
import { removeEmptyFields } from '@/common/format/lookupMaps'
import { DataService } from '@/common/http/DataService'
import { getReplyMessage } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { globalCons } from '@/common/society/globalCons'
import { getUnitLabel } from '@/common/society/records'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { getUnitLevelChoices } from '@/common/ui/inputs/unitChoice'
import type { AdminBillController } from '../AdminBillController'
import {
  CHANNELS,
  createMessageBody,
  openPreviewWindow,
  MESSAGE_SEND_OPTIONS,
  type Channel,
  type Purpose,
} from './residentMessages'

interface Recipients {
  user_id?: number
  tower?: string
  cluster?: string
  bill_type?: number | null
  billing_month?: BillingMonth
}

/**
 * These nulls are spread into the body first and the filled fields after them, so the body
 * contains each of the five keys. For a single user 12, `user_id` is 12 and `tower` and `cluster`
 * stay null.
 */
const NO_RECIPIENTS = { user_id: null, tower: null, cluster: null, bill_type: null, billing_month: null }

/** The person must choose a cluster, a tower or a unit, because messages must not go to all residents at once. */
function validateSendBillsMessage({ user_id, tower, cluster, bill_type, billing_month }: Recipients): boolean {
  // If nobody is chosen, `hasClusters` decides which field gets the error: 'cluster' if there are
  // clusters to choose from, otherwise 'unit'. A plan is demanded only if `globalCons.bill_type`
  // has entries.
  const [isForAll, hasClusters] = [!user_id && !tower && !cluster, getUnitLevelChoices('cluster').length > 0]
  return validateForm(
    [
      [globalCons.bill_type?.length && !bill_type, LANG.NO_BILL_PLAN_SELECTED, 'plan'],
      [!billing_month, LANG.SELECT_THE_BILLING_MONTH_FOR_SELECTED_BILL_TYPE, 'billing_month'],
      [isForAll && !hasClusters, LANG.NO_USER_SELECTED, 'unit'],
      [isForAll && hasClusters, LANG.NEED_TO_SELECT_A_CLUSTER, 'cluster'],
    ],
    'all',
  )
}

export class BillMessagesController extends Controller {
  constructor(private readonly screen: AdminBillController) {
    super()
  }

  /** The recipients are the units that are chosen in the page's form. */
  async sendBillsMessage(channel: Channel, purpose: Purpose): Promise<void> {
    const { selectedItem, units, bill_type, billCycle } = this.screen.billingForm
    const { tower, cluster } = units
    await this.sendOrPreview(channel, purpose, {
      user_id: selectedItem?.id,
      tower,
      cluster,
      bill_type,
      billing_month: billCycle?.cycle,
    })
  }

  async sendBillsMessageUser(bill: Bill): Promise<void> {
    const { user_id, bill_type, billing_month } = bill
    await openPrompt({
      heading: `${LANG.SEND_BILL_MESSAGE}: ${getUnitLabel(bill)}`,
      fields: { channel: { type: 'choice', label: LANG.SEND_BY, choices: CHANNELS, initialValue: 'email' } },
      okLabel: LANG.SEND,
      // Neither tower nor cluster is passed, so a bill without a `user_id` fails the validation
      // instead of reaching more residents.
      onSave: ({ channel = 'email' }) => this.sendOrPreview(channel, 'send', { user_id, bill_type, billing_month }),
    })
  }

  private async sendOrPreview(channel: Channel, purpose: Purpose, recipients: Recipients): Promise<unknown> {
    if (!validateSendBillsMessage(recipients)) return false
    const body = {
      ...NO_RECIPIENTS,
      ...removeEmptyFields(recipients),
      ...createMessageBody(channel, purpose),
      force_tower: 0,
    }
    // A preview must return here, before `sendWrite` is reached.
    if (purpose !== 'send') return openPreviewWindow('sendbillmessage', body)

    // Returns a function, so nothing is posted until `sendWrite` calls it. The argument replaces
    // the 0 in `body`.
    const createRequest = (force_tower: number) => () =>
      DataService.postRequest('sendbillmessage', { ...body, force_tower })
    return this.sendWrite('message', createRequest(0), {
      ...MESSAGE_SEND_OPTIONS,
      confirmedRequest: {
        // Only the status 'warning' gives a question. For other replies the result is undefined,
        // so there is nothing to confirm.
        question: (reply) => (reply.status === 'warning' ? getReplyMessage(reply) : undefined),
        request: createRequest(1),
      },
    })
  }
}
