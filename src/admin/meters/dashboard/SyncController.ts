import { MeterService } from '@/admin/services/MeterService'
import { formatDate, today } from '@/common/format/dates'
import { decoded } from '@/common/format/decoded'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { Loaded } from '@/common/screen/Loaded'
import { ask } from '@/common/ui/dialogs/ask'
import { readSummary } from './syncSummary'

/** How the fetching of readings from the vendors went on a day. */
export class SyncController extends Controller {
  date = today()
  readonly syncData = this.has(
    new Loaded(
      () => MeterService.summaryReport(this.date, '0'),
      ({ data }) => {
        const sent = decoded<Record<string, unknown>>(data)
        return sent && ('sync_detail' in sent || 'no_consumption' in sent) ? readSummary(sent) : undefined
      },
      readSummary({}),
    ),
  )

  get hasFaults(): boolean {
    return Boolean(this.syncData.value?.sync_detail.some(({ state }) => state !== 'success'))
  }

  async getSyncDetail(date = this.date): Promise<void> {
    this.date = date
    await this.syncData.load()
  }

  async sendEmail(): Promise<void> {
    await ask({
      heading: LANG.SEND_EMAIL,
      lines: [`${LANG.SYNCHRONISE_REPORT}: ${formatDate(this.date)}`],
      fields: { summary_only: { type: 'checkbox', label: LANG.SUMMARY_ONLY } },
      ok: LANG.SEND_EMAIL,
      save: ({ summary_only }) =>
        this.send('email', () => MeterService.summaryReport(this.date, summary_only ? '1' : '0', '1')),
    })
  }
}
