/*
 * Loads the user's notifications in pages and keeps them in one growing list. `start` requests the
 * first page without waiting for it, and `pn` adds the later ones to the end.
 */
import { Controller } from '@/common/screen/Controller'
import { Pages } from '@/common/ui/lists/Pages'
import { DWLService, type UserNotification } from '@/vantix/api/DWLService'

export class NotificationsController extends Controller {
  /** The notifications that have been loaded so far. */
  readonly pn = this.addController(
    new Pages<UserNotification>((_, page_no, per_page) => DWLService.getMyNotifications({ page_no, per_page }), {
      append: true,
      hasMore: true,
    }),
  )

  override start(): void {
    void this.getMyNotifications()
  }

  getMyNotifications(): Promise<void> {
    return this.pn.search()
  }
}
