import { MeterService } from '@/admin/services/MeterService'
import { formatDate, today } from '@/common/format/dates'
import { parseJsonObject } from '@/common/format/parseJson'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { parseSummary } from './syncSummary'

/** The results of one day's syncs. A sync fetches readings from a meter vendor. */
export class SyncController extends Controller {
  date = today()
  readonly syncData = this.addController(
    new LoadedRecord(
      () => MeterService.summaryReport(this.date, '0'),
      ({ data }) => {
        const summary = parseJsonObject<Record<string, unknown>>(data)
        return summary && ('sync_detail' in summary || 'no_consumption' in summary) ? parseSummary(summary) : undefined
      },
      parseSummary({}),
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
    await openPrompt({
      heading: LANG.SEND_EMAIL,
      lines: [`${LANG.SYNCHRONISE_REPORT}: ${formatDate(this.date)}`],
      fields: { summary_only: { type: 'checkbox', label: LANG.SUMMARY_ONLY } },
      okLabel: LANG.SEND_EMAIL,
      onSave: ({ summary_only }) =>
        this.sendWrite('email', () => MeterService.summaryReport(this.date, summary_only ? '1' : '0', '1')),
    })
  }
}
