import { Controller } from '@/common/screen/Controller'
import { isNoError } from '@/common/http/reply'
import { Loaded } from '@/common/screen/Loaded'
import { SiteService, type SiteSettings } from '../api/SiteService'

/** Who hears of stock that runs low. The site's settings are written whole, so they must have been read. */
export class InventorySettingsController extends Controller {
  readonly settings = this.has(
    new Loaded(
      () => SiteService.getPPMConfig(),
      (reply) => (typeof reply === 'object' ? (reply as SiteSettings) : undefined),
    ),
  )
  private typed?: string

  override start(): void {
    void this.settings.load()
  }

  get emails(): string {
    return this.typed ?? [this.settings.value?.report_emails?.inventory_stock_alerts ?? []].flat().join(', ')
  }

  set emails(text: string) {
    this.typed = text
  }

  async save(): Promise<void> {
    const { typed } = this
    const known = this.settings.value
    if (!known) return
    const inventory_stock_alerts = this.emails
      .split(',')
      .map((part) => part.trim())
      .filter(Boolean)
    const changed = { ...known, report_emails: { ...known.report_emails, inventory_stock_alerts } }
    if (!(await this.send('save', () => SiteService.setPPMConfig(changed), { accepted: isNoError }))) return
    this.settings.value = changed
    if (this.typed === typed) this.typed = undefined
  }
}
