import { importSheet } from '@/admin/blocks/importSheet'
import type { BillingMonth } from '@/common/format/billingMonths'
import { DataService } from '@/common/http/DataService'
import { hasNoError, getReplyMessage } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import type { PlanChoice } from '@/common/society/plan'
import { confirmWarning } from '@/common/ui/dialogs/ask'
import type { AdminBillController } from '../AdminBillController'
import type { ManualBill } from './manualBill'
import { getCycleChoices, getManualPlanChoices } from './manualFields'

interface ImportForm {
  billing_month?: BillingMonth
  bill_type?: PlanChoice
  /** Whether the sheet has a column for each charge. */
  severalCharges?: boolean
}

const uploadRequest = (path: string, file: File, { billing_month, bill_type }: ImportForm) =>
  DataService.uploadCSVRequest(path, file, { billing_month, bill_type })

/** Imports manual bills from a spreadsheet. Only the service reads the file. */
export class ManualImportController extends Controller {
  constructor(private readonly screen: AdminBillController) {
    super()
  }

  async openImportDialog({ bill_type, billing_cycle }: ManualBill): Promise<void> {
    const reply = await importSheet({
      heading: LANG.IMPORT_MANUAL_BILL,
      fields: {
        bill_type: {
          type: 'choice',
          label: LANG.BILL_PLAN,
          choices: getManualPlanChoices(),
          initialValue: bill_type ?? undefined,
        },
        billing_month: {
          type: 'search',
          label: LANG.BILLING_CYCLE,
          choices: (form) => getCycleChoices(form.bill_type as PlanChoice),
          initialValue: billing_cycle,
          required: LANG.PLEASE_SELECT_BILLING_CYCLE,
        },
        severalCharges: { type: 'checkbox', label: LANG.SHEET_HAS_SEVERAL_CHARGES },
      },
      confirm: this.confirmImportManualBill,
      upload: (file, form) => uploadRequest('importManualBills', file, form),
      sendOptions: { isAccepted: hasNoError },
    })
    if (reply) await this.screen.reloadAfterBillsAdded()
  }

  /** Asks before the import. If the sheet has several charges, the question lists those that the service found. */
  private async confirmImportManualBill(file: File, form: ImportForm): Promise<boolean> {
    if (!form.severalCharges) return confirmWarning([LANG.DO_YOU_WANT_TO_IMPORT_MANUAL_BILL])
    const header = await this.getAcceptedReply('header', uploadRequest('getExcelHeader', file, form), {
      place: 'panel',
    })
    return Boolean(header) && confirmWarning([getReplyMessage(header) ?? LANG.DO_YOU_WANT_TO_IMPORT_MANUAL_BILL])
  }
}
