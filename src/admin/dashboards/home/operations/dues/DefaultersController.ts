import { lastBillMonth } from '@/admin/books/cycle'
import type { Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { getUnitNumberPrefix, type UnitChoice } from '@/common/ui/inputs/unitChoice'
import { LoadedList } from '@/common/ui/lists/LoadedList'

export interface Defaulter {
  flat_no?: string
  name?: string
  bal_amt?: Amount
}

async function requestDefaulters({ amount, unitPrefix }: { amount: number; unitPrefix: string }) {
  const month = await lastBillMonth.load()
  if (!month) return []
  const reply = await DataService.getRequest(encodedPath`balanceAmtByFlat/${month}/${amount}/${unitPrefix}`)
  // The service returns an error if no unit owes that much.
  return hasNoError(reply) ? reply : []
}

/** Finds the units whose balance in the last billed month was above an amount. */
export class DefaultersController extends Controller {
  unitChoice: UnitChoice = {}
  form: { amount?: number } = {}
  readonly beyondFlat = this.addController(
    new LoadedList<Defaulter, Parameters<typeof requestDefaulters>[0]>(requestDefaulters),
  )

  override start(): void {
    this.beyondFlat.table.pageSize = 5
  }

  async searchFlat(): Promise<void> {
    const [unitPrefix, { amount }] = [getUnitNumberPrefix(this.unitChoice), this.form]
    const isComplete = validateForm([
      [!unitPrefix, LANG.PLEASE_ENTER_INPUTS, 'unit'],
      [amount === undefined, LANG.PLEASE_ENTER_INPUTS, 'amount'],
    ])
    if (isComplete) await this.beyondFlat.load({ amount: amount!, unitPrefix })
  }
}
