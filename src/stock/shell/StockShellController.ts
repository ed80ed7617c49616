import type { InjectionKey } from 'vue'
import { hasRight } from '@/common/rights/hasRight'
import { getSignedInUser } from '@/common/session/session'
import { openSupportDesk } from '@/vantix/frame/adminPages'
import type { StockScreen } from '../frame/contents'
import { SiteShell } from '../frame/SiteShell'
import { defaultWarehouse, loadWarehouses, setDefaultWarehouse, warehouses } from '../lookups/warehouses'

export const SHELL: InjectionKey<StockShellController> = Symbol()

/** Admits the user, and sees to it that the screens have a site and a warehouse to work on. */
export class StockShellController extends SiteShell {
  override readonly isAdmitted = hasRight(getSignedInUser().permissions, 'PPM_LOC', 'R')

  get failure(): string | undefined {
    return this.reason ?? warehouses.failure
  }

  canShow({ worksWithout }: Pick<StockScreen, 'worksWithout'> = {}): boolean {
    if (!this.isAdmitted) return false
    return worksWithout === 'site' || Boolean(this.site && (worksWithout === 'warehouse' || defaultWarehouse()))
  }

  /** Where a screen that cannot be shown leads instead, once that is known. */
  get detour(): string | undefined {
    if (!this.isSettled || this.failure || (this.site && defaultWarehouse())) return undefined
    return this.site && warehouses.rows.length ? '/setup/warehouse' : '/get-started'
  }

  updateDefaultWarehouse(uuid: string): void {
    setDefaultWarehouse(warehouses.findByUuid(uuid))
  }

  openTicketModal(): void {
    void openSupportDesk()
  }

  protected override async loadSite(): Promise<void> {
    await loadWarehouses()
    await super.loadSite()
  }
}
