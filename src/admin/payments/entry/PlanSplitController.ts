import { nextTick } from 'vue'
import { findPlan } from '@/admin/books/usablePlans'
import { parseAmount, roundAmount, sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { GST_RATE, NO_GST, percentOf, totalGst, type Gst } from './gst'

export interface PlanRow extends Gst {
  amount?: number
  tds?: number
}

/** By plan id. */
export type PlanRows = Record<string, PlanRow>

/** One payment for several of a unit's plans, with a row for each. */
export class PlanSplitController extends Controller {
  isOn = false
  /** The rows carry IGST in place of CGST and SGST. */
  igst = false
  rows: PlanRows = {}
  /** The plans whose tax was worked out. It follows their amount until somebody types it. */
  private readonly taxed = new Set<string>()

  /** Only these are sent, and so only these count. */
  get filled(): PlanRows {
    return Object.fromEntries(Object.entries(this.rows).filter(([, row]) => parseAmount(row.amount) > 0))
  }

  get totals() {
    return { amount: this.total('amount'), TDS: this.total('tds') || undefined, tax: undefined }
  }

  total(field: keyof PlanRow): number {
    return sumAmounts(Object.values(this.filled).map((row) => row[field]))
  }

  set(plan: number, field: keyof PlanRow, value?: number): void {
    const key = String(plan)
    if (field in NO_GST) this.taxed.delete(key)
    const row = { ...this.rows[plan], [field]: value }
    this.rows[plan] = this.taxed.has(key) ? this.withGst(row) : row
  }

  calGST(): void {
    for (const [plan, row] of Object.entries(this.rows)) {
      this.rows[plan] = this.withGst(row)
      this.taxed.add(plan)
    }
  }

  isIGST(): void {
    this.igst = !this.igst
    this.calGST()
  }

  clear(): void {
    this.rows = {}
    this.taxed.clear()
  }

  async confirm(): Promise<boolean> {
    const lines = Object.entries(this.filled).flatMap(([id, row]) => {
      const plan = findPlan(id)
      return plan ? [`${plan.name} ${LANG.AMOUNT}: ${row.amount} ${LANG.TAX}: ${roundAmount(totalGst(row))}`] : []
    })
    const answer = await askQuestion({ heading: LANG.PLEASE_CONFIRM_THE_FOLLOWING_DATA, lines, focusesOk: true })
    // The checks that follow can mark the form's fields only once the dialog is gone.
    await nextTick()
    return Boolean(answer)
  }

  private withGst(row: PlanRow): PlanRow {
    const half = percentOf(row.amount, GST_RATE)
    return {
      ...row,
      ...(this.igst ? { cgst: 0, sgst: 0, igst: sumAmounts([half, half]) } : { cgst: half, sgst: half, igst: 0 }),
    }
  }
}
