import { formatDate } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { containsText } from '@/common/ui/lists/containsText'
import { DATE_RANGE_GETTERS } from '../dashboard/PeriodFigures'

/** A mock-up of a settings screen with sample rows. It sends nothing to the service. */
export class PPMSettingCtrl extends Controller {
  period: 'day' | 'month' = 'day'
  /** The number of days or months after the current one. It is negative for the past. */
  periodOffset = 0
  search = ''
  private settings = [
    { role: 'Supervisor', description: 'Approves completed work orders' },
    { role: 'Technician', description: 'Takes readings on the daily round' },
  ]

  get rows() {
    return this.settings.filter(({ role }) => containsText(role, this.search))
  }

  get periodLabel(): string {
    return formatDate(
      DATE_RANGE_GETTERS[this.period](this.periodOffset).start_date,
      this.period === 'day' ? undefined : 'MMMM YYYY',
    )
  }

  choosePeriod(period: this['period']): void {
    this.period = period
    this.periodOffset = 0
  }

  async addSetting(): Promise<void> {
    const setting = await openPrompt({
      heading: LANG.ADD_SETTING,
      fields: {
        role: { type: 'text', label: LANG.ROLE, required: true },
        description: { type: 'lines', label: LANG.DESCRIPTION },
      },
      okLabel: LANG.SUBMIT_REQUEST,
    })
    if (setting) this.settings.unshift(setting)
  }
}
