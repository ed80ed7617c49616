import { Controller } from '@/common/screen/Controller'
import { isNoError } from '@/common/http/reply'
import { mergeChanges } from '@/common/screen/laidOver'
import { WholeRecord } from '@/common/screen/Whole'
import { askBeforeDiscarding } from '@/common/ui/dialogs/backStack'
import { SiteService, type SiteSettings } from '../api/SiteService'

/** Who hears of stock that runs low. The site's settings are written whole, so they are read again before. */
export class InventorySettingsController extends Controller {
  readonly settings = this.addController(
    new WholeRecord(
      () => SiteService.getPPMConfig(),
      (reply) => (typeof reply === 'object' ? (reply as SiteSettings) : undefined),
      {},
    ),
  )
  private typed?: string

  override start(): void {
    void this.settings.load()
    this.onEnd(askBeforeDiscarding(() => this.emails !== this.storedEmails, this.discard))
  }

  private get storedEmails(): string {
    return [this.settings.value?.report_emails?.inventory_stock_alerts ?? []].flat().join(', ')
  }

  get emails(): string {
    return this.typed ?? this.storedEmails
  }

  set emails(text: string) {
    this.typed = text
  }

  discard(): void {
    this.typed = undefined
  }

  async save(): Promise<void> {
    const { typed } = this
    const known = this.settings.value
    if (!known) return
    const inventory_stock_alerts = this.emails
      .split(',')
      .map((part) => part.trim())
      .filter(Boolean)
    let stored: SiteSettings = { ...known, report_emails: { ...known.report_emails, inventory_stock_alerts } }
    const write = async () => {
      stored = mergeChanges(await this.settings.loadLatest(), known, stored)
      return SiteService.setPPMConfig(stored)
    }
    if (!(await this.sendWrite('save', write, { isAccepted: isNoError }))) return
    this.settings.value = stored
    if (this.typed === typed) this.discard()
  }
}
