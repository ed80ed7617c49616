import { importSheet } from '@/admin/blocks/importSheet'
import { PLAN_WRITE_OPTIONS } from '@/admin/books/planRequests'
import { getPlanChoices, getUsablePlans } from '@/admin/books/usablePlans'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { openPrompt, confirmWarning } from '@/common/ui/dialogs/ask'
import { LoadedList } from '@/common/ui/lists/LoadedList'

export interface UnitWithPlan {
  flat_no?: string | null
  /** The id of a plan, or several ids separated by commas. */
  bill_type?: number | string | null
}

/** The plans of each unit. The person can change the plan of one unit, or of many units with a spreadsheet. */
export class PlansByUnit extends Controller {
  readonly userBillAssociation = this.addController(
    new LoadedList<UnitWithPlan>(() => DataService.getRequest('allBillTypeUser')),
  )

  async changeBillType({ flat_no: unit }: UnitWithPlan): Promise<void> {
    if (!unit) return
    const requiredText = LANG.PLEASE_SELECT_BILL_PLAN
    await openPrompt({
      heading: `${LANG.UPDATE_PLAN}: ${unit}`,
      fields: { plan: { type: 'choice', label: LANG.BILL_PLAN, choices: getPlanChoices(), required: requiredText } },
      okLabel: LANG.SAVE,
      onSave: ({ plan }) => plan && this.moveUnitToPlan(unit, plan),
    })
  }

  async importUserBillPlan(): Promise<void> {
    const plans = getUsablePlans().map(({ code, name }) => ({ value: code, label: name }))
    const actions = [
      { value: 'append', label: LANG.ADD },
      { value: 'replace', label: LANG.REPLACE },
    ]
    const reply = await importSheet({
      heading: LANG.IMPORT_USER_PLAN_MAPPING,
      fields: {
        btcode: { type: 'choice', label: LANG.BILL_PLAN, choices: plans, required: LANG.PLEASE_SELECT_BILL_PLAN },
        action: { type: 'choice', label: LANG.ACTION, choices: actions, initialValue: 'append' },
      },
      async confirm(_, { action }) {
        const actionText = actions.find(({ value }) => value === action)!.label.toLowerCase()
        const lines = [`${LANG.DO_YOU_WANT_TO} ${actionText} ${LANG.USER_BILL_PLAN_GIVEN_IN_EXCEL_FILE}`]
        return confirmWarning(lines)
      },
      upload: (file, { btcode, action }) =>
        DataService.uploadCSVRequest(DataService.societyIdPath(encodedPath`import/${action!}billtype`), file, {
          btcode,
        }),
      sendOptions: { isAccepted: hasNoError },
    })
    if (reply) await this.userBillAssociation.reload()
  }

  private async moveUnitToPlan(unit: string, billtypeId: number): Promise<boolean> {
    const sendMove = () =>
      DataService.postRequest(encodedPath`changeBillType/${getSignedInUser().societyId}`, { unit, billtypeId })
    const reply = await this.sendWrite(`move ${unit}`, sendMove, PLAN_WRITE_OPTIONS)
    void this.userBillAssociation.reload()
    return Boolean(reply)
  }
}
