import { Controller } from '@/common/screen/Controller'
import { hasNoError } from '@/common/http/reply'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { WholeRecord } from '@/common/screen/WholeRecord'
import { askBeforeDiscarding } from '@/common/ui/dialogs/backStack'
import { SiteService, type SiteSettings } from '../api/SiteService'

/** The email addresses for low-stock alerts. A save replaces all settings, so the latest are loaded first. */
export class InventorySettingsController extends Controller {
  readonly settings = this.addController(
    new WholeRecord(
      () => SiteService.getPPMConfig(),
      (reply) => (typeof reply === 'object' ? (reply as SiteSettings) : undefined),
      {},
    ),
  )
  private enteredEmails?: string

  override start(): void {
    void this.settings.load()
    this.onEnd(askBeforeDiscarding(() => this.emails !== this.storedEmails, this.discardEnteredEmails))
  }

  private get storedEmails(): string {
    return [this.settings.value?.report_emails?.inventory_stock_alerts ?? []].flat().join(', ')
  }

  get emails(): string {
    return this.enteredEmails ?? this.storedEmails
  }

  set emails(text: string) {
    this.enteredEmails = text
  }

  discardEnteredEmails(): void {
    this.enteredEmails = undefined
  }

  async saveEmails(): Promise<void> {
    const { enteredEmails } = this
    const loadedSettings = this.settings.value
    if (!loadedSettings) return
    const inventory_stock_alerts = this.emails
      .split(',')
      .map((email) => email.trim())
      .filter(Boolean)
    let newSettings: SiteSettings = {
      ...loadedSettings,
      report_emails: { ...loadedSettings.report_emails, inventory_stock_alerts },
    }
    const mergeAndSaveSettings = async () => {
      newSettings = mergeChanges(await this.settings.loadLatest(), loadedSettings, newSettings)
      return SiteService.setPPMConfig(newSettings)
    }
    if (!(await this.sendWrite('save', mergeAndSaveSettings, { isAccepted: hasNoError }))) return
    this.settings.value = newSettings
    if (this.enteredEmails === enteredEmails) this.discardEnteredEmails()
  }
}
