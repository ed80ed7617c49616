import { lastBillMonth } from '@/admin/books/cycle'
import type { Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { getUnitPrefix, type UnitChoice } from '@/common/ui/inputs/unitChoice'
import { LoadedList } from '@/common/ui/lists/LoadedList'

export interface Defaulter {
  flat_no?: string
  name?: string
  bal_amt?: Amount
}

async function getBalances({ amount, flat }: { amount: number; flat: string }) {
  const month = await lastBillMonth.load()
  if (!month) return []
  const reply = await DataService.getRequest(encodedPath`balanceAmtByFlat/${month}/${amount}/${flat}`)
  // The service answers with an error when nobody owes that much.
  return isNoError(reply) ? reply : []
}

/** The units whose balance in the last billed month lies beyond an amount, five at a time. */
export class DefaultersController extends Controller {
  units: UnitChoice = {}
  form: { amount?: number } = {}
  readonly beyondFlat = this.addController(new LoadedList<Defaulter, Parameters<typeof getBalances>[0]>(getBalances))

  override start(): void {
    this.beyondFlat.table.pageSize = 5
  }

  async searchFlat(): Promise<void> {
    const [flat, { amount }] = [getUnitPrefix(this.units), this.form]
    const isWhole = validateForm([
      [!flat, LANG.PLEASE_ENTER_INPUTS, 'unit'],
      [amount === undefined, LANG.PLEASE_ENTER_INPUTS, 'amount'],
    ])
    if (isWhole) await this.beyondFlat.load({ amount: amount!, flat })
  }
}
