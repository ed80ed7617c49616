import type { Payment } from '@/admin/books/payment'
import { createPeriodQuery } from '@/admin/payments/paymentRow'
import { today } from '@/common/format/dates'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'

export interface NoteSearch {
  from_date: string
  to_date: string
  dr: boolean
  cr: boolean
}

const loadDebitAndCreditNotes = ({ from_date, to_date, dr, cr }: NoteSearch) =>
  DataService.getPMTRequest(DataService.societyPath('debitcreditreport'), {
    ...createPeriodQuery(from_date, to_date),
    dr: dr || undefined,
    cr: cr || undefined,
  })

export class NoteReportController extends Controller {
  drcrReport: NoteSearch = { from_date: today(), to_date: today(), dr: true, cr: true }
  readonly list = this.addController(new LoadedList<Payment, NoteSearch>(loadDebitAndCreditNotes))

  override start(): void {
    void this.paymetDebitCreditReport()
  }

  async paymetDebitCreditReport(): Promise<void> {
    const { from_date, to_date, dr, cr } = this.drcrReport
    const isValid = validateForm([
      [!from_date, LANG.PLEASE_SELECT_FROM_DATE, 'from_date'],
      [!to_date, LANG.PLEASE_SELECT_TO_DATE, 'to_date'],
      [!dr && !cr, LANG.PLEASE_SELECT_TYPE_OF_REPORT, 'dr'],
    ])
    if (isValid) await this.list.load({ ...this.drcrReport })
  }
}
