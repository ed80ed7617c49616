import { AdminScreen } from '@/admin/shell/AdminScreen'
import { getRights, type Rights } from '@/common/rights/hasRight'

/** The base class of the screens for units and their residents. All these screens need the same right. */
export class UnitScreen extends AdminScreen {
  get rights(): Rights {
    return getRights(this.loggedinUser.permissions, 'URD')
  }

  /** Also reloads the units and users that the screen's pickers offer. */
  override reloadShownData(): void {
    super.reloadShownData()
    void this.shell.society.reloadAfterChange('users')
  }
}
