import { importSheet } from '@/admin/blocks/importSheet'
import { PathSearch } from '@/admin/blocks/PathSearch'
import { Screen } from '@/admin/shell/Screen'
import { getCurrYM } from '@/common/format/billingMonths'
import { getYMD } from '@/common/format/calendarDays'
import { formatDate } from '@/common/format/dates'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isNoError, messageOf } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { ask, confirmDeletion } from '@/common/ui/dialogs/ask'
import { showDetail } from '@/common/ui/dialogs/details'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { cellText } from '@/common/ui/lists/Column'
import { adjustmentColumns, type Adjustment } from './adjustment'

export class AdminAdjustmentController extends Screen {
  readonly list = this.has(new PathSearch<Adjustment>((kind) => `adjustmentBy${kind}`))

  override start(): void {
    void this.list.searchItems('YearMonth', [getCurrYM('-')])
  }

  async openForm(): Promise<void> {
    if (await openDialog(() => import('./NewAdjustmentDialog.vue'), {})) await this.list.reload()
  }

  opeAdjustmentDetail(adjustment: Adjustment): void {
    const facts = adjustmentColumns('administrator').map((column) => [column.label, cellText(column, adjustment)])
    void showDetail(LANG.AMOUNT_ADJUSTMENT_DETAIL, Object.fromEntries(facts))
  }

  async editAdjustment({ id }: Adjustment): Promise<void> {
    const request = DataService.getRequest<Adjustment>(at`adjustmentDetail/${id}`)
    const stored = await this.read('detail', request, { accepted: (reply) => Boolean(reply?.id) })
    if (!stored) return
    const needed = LANG.MSG_INPUT_INVALID
    const day = getYMD(stored.transaction_date)
    await ask({
      heading: `${LANG.UPDATE_ADJUSTMENT} | ${stored.flat_no}`,
      fields: {
        amount: { type: 'amount', label: LANG.AMOUNT, needed, value: stored.amount ?? undefined },
        transaction_date: { type: 'date', label: LANG.ADJUSTMENT_DATE, needed, value: day },
        remarks: { type: 'text', label: LANG.REMARKS, value: stored.remarks ?? '' },
      },
      ok: LANG.SAVE,
      // A day that was left alone keeps its time.
      save: ({ transaction_date, ...form }) =>
        this.updateAdjustment({ ...stored, ...form, ...(transaction_date !== day && { transaction_date }) }),
    })
  }

  async openConfirm({ id, flat_no, transaction_date }: Adjustment): Promise<void> {
    const lines = [
      `${LANG.DO_YOU_WANT_TO_DELETE} ${fill(LANG.ADJUSTMENT_OF_DAY_AND_UNIT, { day: formatDate(transaction_date), unit: flat_no })}`,
    ]
    if (!(await confirmDeletion(lines, LANG.WARNING))) return
    const words = (reply: unknown) => `${messageOf(reply)?.replace(/\.$/, '') ?? ''} ${LANG.FOR_FLAT_NO} ${flat_no}`
    const deleteAdjustmentById = () => DataService.getRequest(at`deleteAdjustmentById/${id}`)
    if (await this.send('delete', deleteAdjustmentById, { success: words, failure: words })) await this.list.reload()
  }

  async uploadAdjustment(): Promise<void> {
    const imported = await importSheet({
      heading: fill(LANG.IMPORT_NAMED, { name: LANG.ADJUSTMENTS }),
      upload: (file) => DataService.uploadCSVRequest('importAdjustments', file),
      report: { accepted: isNoError },
    })
    if (imported) await this.list.reload()
  }

  private async updateAdjustment(adjustment: Adjustment): Promise<boolean> {
    const report = { accepted: isNoError, success: LANG.MSG_UPD_SUC }
    if (!(await this.send('save', () => DataService.putRequest('updateAdjustment', adjustment), report))) return false
    void this.list.reload()
    return true
  }
}
