import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { askBeforeDiscarding } from '@/common/ui/dialogs/backStack'
import { BillService } from '@/admin/services/BillService'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { RoleGroupsController } from './groups/RoleGroupsController'
import { PlanPermissionsController } from './plans/PlanPermissionsController'
import { roleGroups } from './roleGroups'
import { nonUnitUsers } from './users/nonUnitUser'
import { NonUnitUsersController } from './users/NonUnitUsersController'

export const TABS = [
  { key: 'read', label: LANG.ROLES },
  { key: 'nonresident', label: LANG.NON_UNIT_LIST },
  { key: 'plans', label: LANG.BILL_PLAN_PERMISSION },
] as const

type TabKey = (typeof TABS)[number]['key']

/** Manages role groups, the users who have no unit, and the bill plans that each role group may handle. */
export class RoleNonResidentController extends AdminScreen {
  view: TabKey = 'read'
  readonly groupsController = this.addController(new RoleGroupsController())
  readonly usersController = this.addController(new NonUnitUsersController())
  readonly plansController = this.addController(new PlanPermissionsController())

  override start(): void {
    const hasUnsavedChanges = () => this.plansController.hasUnsavedChanges
    this.onEnd(askBeforeDiscarding(hasUnsavedChanges, this.plansController.discardChanges, () => this.view !== 'plans'))
    this.changeView(this.shell.navigation.ownPageView.view)
    void roleGroups.reload()
    void nonUnitUsers.reload()
    void this.loadBillPlans()
  }

  changeView(view: string): void {
    const { key, label } = TABS.find(({ key }) => key === view) ?? TABS[0]
    this.view = key
    this.shell.navigation.changeModIcon(label)
  }

  private async loadBillPlans(): Promise<void> {
    const plans = await this.getResultIfLatest('plans', BillService.getUserBillType('ALL'))
    if (plans) globalCons.bill_type = plans
  }
}
