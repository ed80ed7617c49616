import { AdminScreen } from '@/admin/shell/AdminScreen'
import { parseAmount, formatMoney, sumAmounts, type Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { LoadedList } from '@/common/ui/lists/LoadedList'

export interface HouseRow {
  user_id: number
  date: string
  description?: string | null
  debit?: Amount
  credit?: Amount
  balance?: Amount
}

export function getBalance(rows: readonly Pick<HouseRow, 'debit' | 'credit'>[]): string {
  const balance = sumAmounts(rows.flatMap(({ debit, credit }) => [debit, -parseAmount(credit)]))
  return formatMoney(balance) + (balance < 0 ? `(${LANG.ADVANCE})` : '')
}

/** The statement of one unit. The person can print it to a file, and then send that file to the resident. */
export class HouseStatementController extends AdminScreen {
  readonly list = this.addController(
    new LoadedList<HouseRow, string>((unit) => DataService.getRequest(encodedPath`houseStatement/${unit}`)),
  )

  get flatNo(): string | undefined {
    return this.list.lastRequest?.search
  }

  async searchItemsByFlat(unit?: string): Promise<void> {
    if (unit) await this.list.load(unit)
    else this.list.clear()
  }

  async uploadPdf(): Promise<void> {
    const requestFields = { msg: 'House-Statement!', user_id: this.list.rows[0]?.user_id }
    await openPrompt({
      heading: `${LANG.HOUSE_STATEMENT} | ${this.flatNo}`,
      fields: { file: { type: 'file', label: LANG.SELECT_FILE, required: true } },
      okLabel: LANG.SEND,
      onSave: ({ file }) =>
        this.sendWrite('send', () => DataService.uploadCSVRequest('sendHouseStatement', file, requestFields)),
    })
  }
}
