import { AdminScreen } from '@/admin/shell/AdminScreen'
import { parseListOrSingleValue } from '@/common/format/parseJson'
import { withQuery } from '@/common/http/address'
import { requireUnchanged } from '@/common/http/currentVersion'
import { getReplyMessage, type ApiReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { createForm } from '@/common/ui/inputs/fields'
import { Pages } from '@/common/ui/lists/Pages'
import { Table } from '@/common/ui/lists/Table'
import { LedgerService } from '../LedgerService'
import {
  createFollowingPeriod,
  createFinancialYearPeriod,
  createPeriodFields,
  removeTimes,
  type PeriodRecord,
} from './accountingPeriod'

const PATH = 'accountingperiod'

/** Returns the reply's message, and the errors in `data`: a single text, or the errors of each field. */
function getMessageAndFieldErrors(reply: ApiReply): string[] {
  const details =
    reply.data instanceof Object
      ? Object.values(reply.data).flatMap((lines) => parseListOrSingleValue(lines))
      : [reply.data]
  return [getReplyMessage(reply), ...details].filter((line) => typeof line === 'string')
}

/** The society's accounting periods. The ledger's date filters start with the default period (`is_default`). */
export class AccountingPeriodController extends AdminScreen {
  readonly pages = this.addController(
    new Pages<PeriodRecord>((_, page) => LedgerService.get(PATH, { pagination: page })),
  )
  readonly table = new Table(() => this.pages.rows, { pageSize: Infinity, sort: { key: 'id', descending: true } })

  override start(): void {
    void this.pages.search()
  }

  async openPeriodDialog(period = createFinancialYearPeriod()): Promise<void> {
    const fields = createPeriodFields(removeTimes(period))
    await openPrompt({
      heading: LANG.ACCOUNTING_PERIOD,
      fields,
      okLabel: LANG.SAVE,
      onSave: (form) => this.onFormSubmit(period, form, createForm(fields)),
    })
  }

  async openCloneDialog(period: PeriodRecord): Promise<void> {
    await this.openPeriodDialog(createFollowingPeriod(removeTimes(period)))
  }

  async setDefault(period: PeriodRecord, is_default: 0 | 1): Promise<void> {
    await this.onFormSubmit(period, { is_default })
  }

  async markClose(period: PeriodRecord): Promise<void> {
    const shownPeriod = removeTimes(period)
    const lines = [insertValues(LANG.CLOSE_BOOK_OF, { name: period.name ?? '' })]
    if (!(await openPrompt({ heading: LANG.WARNING, lines, isDangerous: true }))) return
    const request = async () => {
      const { id, start_date, end_date } = await requireUnchanged(
        shownPeriod,
        this.loadCurrentPeriod(period),
        'name',
        'start_date',
        'end_date',
      )
      const path = withQuery('closebooks', { startDate: start_date, endDate: end_date })
      return LedgerService.post(path, { accounting_period_id: id, start_date, end_date })
    }
    if (await this.sendWrite(`close ${period.id}`, request)) await this.pages.reload()
  }

  private async onFormSubmit(
    period: PeriodRecord,
    form: Partial<PeriodRecord>,
    initialForm: object = {},
  ): Promise<boolean> {
    const mergeAndSavePeriod = async () =>
      LedgerService.put(PATH, mergeChanges<object>(await this.loadCurrentPeriod(period), initialForm, form))
    const sendNewPeriod = () => LedgerService.post(PATH, { ...period, ...form })
    const reply = period.id
      ? await this.sendWrite(`save ${period.id}`, mergeAndSavePeriod)
      : await this.sendWrite('add', sendNewPeriod, { failureText: getMessageAndFieldErrors })
    if (reply) void this.pages.reload()
    return Boolean(reply)
  }

  private async loadCurrentPeriod(period: PeriodRecord): Promise<PeriodRecord> {
    return removeTimes(await this.pages.loadCurrentVersion(period))
  }
}
