import { containsList } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { replacePage } from '@/common/session/leave'
import { getSignedInUser } from '@/common/session/session'
import { storedOwnSite } from '@/vantix/api/AuthService'
import { SiteService } from '@/vantix/api/SiteService'

/** Finds the maintenance record of the user's society, without which no call can name the site. */
export class SiteShell extends Controller {
  /** Somebody without any permission has nothing to do here. */
  readonly isAdmitted: boolean = getSignedInUser().permissions.length > 0
  site = storedOwnSite.get()
  /** Why it is not known whether there is one. */
  reason?: string
  /** Nothing more is to come. Until then a missing site may still be on its way. */
  isSettled = false

  override start(): void {
    // A user who is not admitted gets five seconds to read why, which the session start has told them.
    if (this.isAdmitted) void this.findSite()
    else this.runLater('leave', 5000, () => replacePage('/'))
  }

  async findSite(): Promise<void> {
    this.reason = undefined
    this.isSettled = false
    this.site = storedOwnSite.get()
    if (!this.site) await this.readSite()
    if (this.site) await this.loadSite()
    this.isSettled = true
  }

  protected async loadSite(): Promise<void> {
    await this.latestResult(
      'shared',
      import('./loadShared').then(({ loadShared }) => loadShared()),
    )
  }

  private async readSite(): Promise<void> {
    const request = SiteService.getSiteBySiteId({ site_id: getSignedInUser().societyId })
    const outcome = await this.replyOrReason('site', request, containsList)
    const record = outcome?.reply?.data?.[0]
    if (record) storedOwnSite.set(record)
    this.site = record
    this.reason = outcome?.reason
  }
}
