import { nextTick } from 'vue'
import { findPlan } from '@/admin/books/usablePlans'
import { parseAmount, roundAmount, sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { GST_RATE, NO_GST, calculatePercentage, getTotalGst, type Gst } from './gst'

export interface PlanRow extends Gst {
  amount?: number
  tds?: number
}

/** By plan id. */
export type PlanRows = Record<string, PlanRow>

/** One payment for several of a unit's plans, with a row for each. */
export class PlanSplitController extends Controller {
  isEnabled = false
  /** Whether the rows use IGST instead of CGST and SGST. */
  igst = false
  rows: PlanRows = {}
  /** The plans whose tax is calculated from the amount. Typing the tax of a plan removes the plan from this set. */
  private readonly plansWithCalculatedTax = new Set<string>()

  /** The rows with an amount. Only these are sent, so only they count in the totals. */
  get filledRows(): PlanRows {
    return Object.fromEntries(Object.entries(this.rows).filter(([, row]) => parseAmount(row.amount) > 0))
  }

  get totals() {
    return { amount: this.getTotal('amount'), TDS: this.getTotal('tds') || undefined, tax: undefined }
  }

  getTotal(field: keyof PlanRow): number {
    return sumAmounts(Object.values(this.filledRows).map((row) => row[field]))
  }

  updateRow(planId: number, field: keyof PlanRow, value?: number): void {
    const planKey = String(planId)
    if (field in NO_GST) this.plansWithCalculatedTax.delete(planKey)
    const row = { ...this.rows[planId], [field]: value }
    this.rows[planId] = this.plansWithCalculatedTax.has(planKey) ? this.addGstToRow(row) : row
  }

  calGST(): void {
    for (const [plan, row] of Object.entries(this.rows)) {
      this.rows[plan] = this.addGstToRow(row)
      this.plansWithCalculatedTax.add(plan)
    }
  }

  isIGST(): void {
    this.igst = !this.igst
    this.calGST()
  }

  clear(): void {
    this.rows = {}
    this.plansWithCalculatedTax.clear()
  }

  async confirmRows(): Promise<boolean> {
    const lines = Object.entries(this.filledRows).flatMap(([id, row]) => {
      const plan = findPlan(id)
      return plan ? [`${plan.name} ${LANG.AMOUNT}: ${row.amount} ${LANG.TAX}: ${roundAmount(getTotalGst(row))}`] : []
    })
    const answer = await openPrompt({ heading: LANG.PLEASE_CONFIRM_THE_FOLLOWING_DATA, lines, focusesOk: true })
    // The checks that follow can mark the form's fields only after the dialog has closed.
    await nextTick()
    return Boolean(answer)
  }

  private addGstToRow(row: PlanRow): PlanRow {
    const half = calculatePercentage(row.amount, GST_RATE)
    return {
      ...row,
      ...(this.igst ? { cgst: 0, sgst: 0, igst: sumAmounts([half, half]) } : { cgst: half, sgst: half, igst: 0 }),
    }
  }
}
