import { importSheet } from '@/admin/blocks/importSheet'
import { PathSearch } from '@/admin/blocks/PathSearch'
import { Screen } from '@/admin/shell/Screen'
import { getCurrYM } from '@/common/format/billingMonths'
import { getYMD } from '@/common/format/calendarDays'
import { formatDate } from '@/common/format/dates'
import { amount } from '@/common/format/money'
import { at } from '@/common/http/address'
import { beforehand, gone } from '@/common/http/current'
import { DataService } from '@/common/http/DataService'
import { isNoError, messageOf } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { laidOver } from '@/common/screen/laidOver'
import { ask, confirmDeletion } from '@/common/ui/dialogs/ask'
import { showDetail } from '@/common/ui/dialogs/details'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { blankForm } from '@/common/ui/inputs/fields'
import { cellText } from '@/common/ui/lists/Column'
import { adjustmentColumns, type Adjustment } from './adjustment'

const getAdjustment = (id: number) => DataService.getRequest<Adjustment>(at`adjustmentDetail/${id}`)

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
    const stored = await this.read('detail', getAdjustment(id), { accepted: (reply) => Boolean(reply?.id) })
    if (!stored) return
    const needed = LANG.MSG_INPUT_INVALID
    const day = getYMD(stored.transaction_date)
    const fields = {
      amount: { type: 'amount', label: LANG.AMOUNT, needed, value: stored.amount ?? undefined },
      transaction_date: { type: 'date', label: LANG.ADJUSTMENT_DATE, needed, value: day },
      remarks: { type: 'text', label: LANG.REMARKS, value: stored.remarks ?? '' },
    } as const
    await ask({
      heading: `${LANG.UPDATE_ADJUSTMENT} | ${stored.flat_no}`,
      fields,
      ok: LANG.SAVE,
      save: (form) => this.updateAdjustment(id, blankForm(fields), form),
    })
  }

  async openConfirm({ id, flat_no, transaction_date }: Adjustment): Promise<void> {
    const lines = [
      `${LANG.DO_YOU_WANT_TO_DELETE} ${fill(LANG.ADJUSTMENT_OF_DAY_AND_UNIT, { day: formatDate(transaction_date), unit: flat_no })}`,
    ]
    if (!(await confirmDeletion(lines, LANG.WARNING))) return
    const words = (reply: unknown) => `${messageOf(reply)?.replace(/\.$/, '') ?? ''} ${LANG.FOR_FLAT_NO} ${flat_no}`
    const deleteAdjustmentById = () => DataService.getRequest(at`deleteAdjustmentById/${id}`)
    await this.send(`delete ${id}`, deleteAdjustmentById, {
      success: words,
      failure: words,
      thenRead: this.list.reload,
    })
  }

  async uploadAdjustment(): Promise<void> {
    const imported = await importSheet({
      heading: fill(LANG.IMPORT_NAMED, { name: LANG.ADJUSTMENTS }),
      upload: (file) => DataService.uploadCSVRequest('importAdjustments', file),
      report: { accepted: isNoError },
    })
    if (imported) await this.list.reload()
  }

  private async updateAdjustment(id: number, before: object, form: Partial<Adjustment>): Promise<boolean> {
    const put = async () => {
      const now = await beforehand(getAdjustment(id))
      if (!now.id) gone(now)
      // A day that was left alone keeps its time.
      const changed = laidOver<Partial<Adjustment>>({ ...now, amount: amount(now.amount) }, before, form)
      return DataService.putRequest('updateAdjustment', changed)
    }
    const report = { accepted: isNoError, success: LANG.MSG_UPD_SUC, thenRead: this.list.reload }
    return Boolean(await this.send(`save ${id}`, put, report))
  }
}
