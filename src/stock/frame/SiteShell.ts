import { isList } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { leaveFor } from '@/common/session/leave'
import { signedInUser } from '@/common/session/session'
import { ownSiteRecord } from '@/vantix/api/AuthService'
import { SiteService } from '@/vantix/api/SiteService'

/** Finds the maintenance record of the user's society, without which no call can name the site. */
export class SiteShell extends Controller {
  /** Somebody without any permission has nothing to do here. */
  readonly isAdmitted: boolean = signedInUser().permissions.length > 0
  site = ownSiteRecord.get()
  /** Why it is not known whether there is one. */
  reason?: string
  /** Nothing more is to come. Until then a missing site may still be on its way. */
  isSettled = false

  override start(): void {
    // A user who is not admitted gets five seconds to read why, which the session start has told them.
    if (this.isAdmitted) void this.settle()
    else this.later('leave', 5000, () => leaveFor('/'))
  }

  async settle(): Promise<void> {
    this.reason = undefined
    this.isSettled = false
    this.site = ownSiteRecord.get()
    if (!this.site) await this.readSite()
    if (this.site) await this.loadSite()
    this.isSettled = true
  }

  protected async loadSite(): Promise<void> {
    await this.newest(
      'shared',
      import('./loadShared').then(({ loadShared }) => loadShared()),
    )
  }

  private async readSite(): Promise<void> {
    const request = SiteService.getSiteBySiteId({ site_id: signedInUser().societyId })
    const outcome = await this.outcomeOf('site', request, isList)
    const record = outcome?.reply?.data?.[0]
    if (record) ownSiteRecord.set(record)
    this.site = record
    this.reason = outcome?.reason
  }
}
