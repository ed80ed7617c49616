import { Screen } from '@/admin/shell/Screen'
import { amount, money, sum, type Amount } from '@/common/format/money'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { ask } from '@/common/ui/dialogs/ask'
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
  const balance = sum(rows.flatMap(({ debit, credit }) => [debit, -amount(credit)]))
  return money(balance) + (balance < 0 ? `(${LANG.ADVANCE})` : '')
}

/** One unit's statement, which can be printed to a file and sent to its resident. */
export class HouseStatementController extends Screen {
  readonly list = this.has(
    new LoadedList<HouseRow, string>((unit) => DataService.getRequest(at`houseStatement/${unit}`)),
  )

  get flatNo(): string | undefined {
    return this.list.asked?.search
  }

  async searchItemsByFlat(unit?: string): Promise<void> {
    if (unit) await this.list.load(unit)
    else this.list.clear()
  }

  async uploadPdf(): Promise<void> {
    const fields = { msg: 'House-Statement!', user_id: this.list.rows[0]?.user_id }
    await ask({
      heading: `${LANG.HOUSE_STATEMENT} | ${this.flatNo}`,
      fields: { file: { type: 'file', label: LANG.SELECT_FILE, needed: true } },
      ok: LANG.SEND,
      save: ({ file }) => this.send('send', () => DataService.uploadCSVRequest('sendHouseStatement', file, fields)),
    })
  }
}
