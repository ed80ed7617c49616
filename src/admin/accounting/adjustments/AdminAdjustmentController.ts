import { importSheet } from '@/admin/blocks/importSheet'
import { PathSearch } from '@/admin/blocks/PathSearch'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { getCurrYM } from '@/common/format/billingMonths'
import { getYMD } from '@/common/format/calendarDays'
import { formatDate } from '@/common/format/dates'
import { parseAmount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { loadOrThrow, throwRecordGone } from '@/common/http/currentVersion'
import { DataService } from '@/common/http/DataService'
import { hasNoError, getReplyMessage } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { openPrompt, confirmDeletion } from '@/common/ui/dialogs/ask'
import { showDetail } from '@/common/ui/dialogs/details'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { createForm } from '@/common/ui/inputs/fields'
import { getCellText } from '@/common/ui/lists/Column'
import { createAdjustmentColumns, type Adjustment } from './adjustment'

const loadAdjustment = (id: number) => DataService.getRequest<Adjustment>(encodedPath`adjustmentDetail/${id}`)

export class AdminAdjustmentController extends AdminScreen {
  readonly list = this.addController(new PathSearch<Adjustment>((kind) => `adjustmentBy${kind}`))

  override start(): void {
    void this.list.searchItems('YearMonth', [getCurrYM('-')])
  }

  async openForm(): Promise<void> {
    if (await openDialog(() => import('./NewAdjustmentDialog.vue'), {})) await this.list.reload()
  }

  opeAdjustmentDetail(adjustment: Adjustment): void {
    const facts = createAdjustmentColumns('administrator').map((column) => [
      column.label,
      getCellText(column, adjustment),
    ])
    void showDetail(LANG.AMOUNT_ADJUSTMENT_DETAIL, Object.fromEntries(facts))
  }

  async editAdjustment({ id }: Adjustment): Promise<void> {
    const stored = await this.getAcceptedReply('detail', loadAdjustment(id), {
      isAccepted: (reply) => Boolean(reply?.id),
    })
    if (!stored) return
    const required = LANG.MSG_INPUT_INVALID
    const adjustmentDate = getYMD(stored.transaction_date)
    const fields = {
      amount: { type: 'amount', label: LANG.AMOUNT, required, initialValue: stored.amount ?? undefined },
      transaction_date: { type: 'date', label: LANG.ADJUSTMENT_DATE, required, initialValue: adjustmentDate },
      remarks: { type: 'text', label: LANG.REMARKS, initialValue: stored.remarks ?? '' },
    } as const
    await openPrompt({
      heading: `${LANG.UPDATE_ADJUSTMENT} | ${stored.flat_no}`,
      fields,
      okLabel: LANG.SAVE,
      onSave: (form) => this.updateAdjustment(id, createForm(fields), form),
    })
  }

  async openConfirm({ id, flat_no, transaction_date }: Adjustment): Promise<void> {
    const lines = [
      `${LANG.DO_YOU_WANT_TO_DELETE} ${insertValues(LANG.ADJUSTMENT_OF_DAY_AND_UNIT, { day: formatDate(transaction_date), unit: flat_no })}`,
    ]
    if (!(await confirmDeletion(lines, LANG.WARNING))) return
    const getOutcomeText = (reply: unknown) =>
      `${getReplyMessage(reply)?.replace(/\.$/, '') ?? ''} ${LANG.FOR_FLAT_NO} ${flat_no}`
    const deleteAdjustmentById = () => DataService.getRequest(encodedPath`deleteAdjustmentById/${id}`)
    await this.sendWrite(`delete ${id}`, deleteAdjustmentById, {
      successText: getOutcomeText,
      failureText: getOutcomeText,
      reloadAfterwards: this.list.reload,
    })
  }

  async uploadAdjustment(): Promise<void> {
    const imported = await importSheet({
      heading: insertValues(LANG.IMPORT_NAMED, { name: LANG.ADJUSTMENTS }),
      upload: (file) => DataService.uploadCSVRequest('importAdjustments', file),
      sendOptions: { isAccepted: hasNoError },
    })
    if (imported) await this.list.reload()
  }

  private async updateAdjustment(id: number, initialForm: object, form: Partial<Adjustment>): Promise<boolean> {
    const mergeAndSaveAdjustment = async () => {
      const currentAdjustment = await loadOrThrow(loadAdjustment(id))
      if (!currentAdjustment.id) throwRecordGone(currentAdjustment)
      // The form shows only the day. If the person did not change it, the stored date is kept with its time.
      const mergedAdjustment = mergeChanges<Partial<Adjustment>>(
        { ...currentAdjustment, amount: parseAmount(currentAdjustment.amount) },
        initialForm,
        form,
      )
      return DataService.putRequest('updateAdjustment', mergedAdjustment)
    }
    const sendOptions = { isAccepted: hasNoError, successText: LANG.MSG_UPD_SUC, reloadAfterwards: this.list.reload }
    return Boolean(await this.sendWrite(`save ${id}`, mergeAndSaveAdjustment, sendOptions))
  }
}
