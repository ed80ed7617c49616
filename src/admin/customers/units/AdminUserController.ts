import { watch } from 'vue'
import { rightsOn, type Rights } from '@/common/rights/hasRight'
import { flatCategories } from '@/admin/services/flatCategories'
import { handOver } from '@/admin/services/handOver'
import { Screen } from '@/admin/shell/Screen'
import { Views } from '@/admin/shell/Views'
import { ApprovalsController, type Approval } from './approvals/ApprovalsController'
import { UnitFormController } from './form/UnitFormController'
import { UnitListController } from './list/UnitListController'
import { SCREEN_VIEWS, type ViewName } from './sections'
import { TenantController } from './tenant/TenantController'
import { forgetUsersAndStaff, PasswordController } from './tools/PasswordController'
import { SerialNumbersController } from './tools/SerialNumbersController'
import { importUnits, type SheetKind } from './tools/importUnits'
import { UnitTransferController } from './transfer/UnitTransferController'
import { UnitController } from './unit/UnitController'
import type { Unit } from './unitRecord'

const HEADINGS = Object.fromEntries(Object.entries(SCREEN_VIEWS).map(([name, { label }]) => [name, label]))

/** The service's lists take a moment to show a change. */
const CATCH_UP_MS = 3000

/** The register of units. Each subject has its controller; this one only leads from one to the next. */
export class AdminUserController extends Screen {
  readonly page = this.has(new Views(this.shell, HEADINGS as Record<ViewName, string>))
  readonly list = this.has(new UnitListController())
  readonly unit = this.has(new UnitController(this.unitsChanged))
  readonly tenant = this.has(new TenantController())
  readonly form = this.has(new UnitFormController())
  readonly approvals = this.has(new ApprovalsController())
  readonly transfer = this.has(new UnitTransferController())
  readonly passwords = this.has(new PasswordController())
  readonly serialNumbers = this.has(new SerialNumbersController())

  get may(): Rights {
    return rightsOn(this.loggedinUser.permissions, 'URD')
  }

  override start(): void {
    void flatCategories.changed()
    // Other screens ask for these views too.
    this.onEnd(watch(() => this.page.view, this.enter, { immediate: true, flush: 'sync' }))
  }

  async unitView({ id }: { id: number }): Promise<void> {
    this.page.show('details')
    await this.unit.open(id)
  }

  editUser(unit: Unit): void {
    this.form.editUser(unit)
    this.page.showAbove('update')
  }

  /** Saves the form, as a change or as a new unit. */
  async registerUser(): Promise<void> {
    const { id } = this.form.newUser
    if (!(await (id ? this.form.update() : this.form.register()))) return
    this.unitsChanged()
    if (id && this.page.view === 'update') await this.unitView({ id })
  }

  async deleteUser(unit: Unit): Promise<void> {
    if (await this.unit.openConfirmForDeleteUser(unit)) this.page.show('read')
  }

  async transferUnit(unit: Unit): Promise<void> {
    if (!(await this.transfer.openTransferConfirm(unit.id))) return
    this.unitsChanged()
    await this.unitView(unit)
  }

  /** Leaves for the form of a new payment or reading, with the unit chosen. */
  enterFor({ flat_no }: Unit, screen: 'payment' | 'reading'): Promise<void> {
    handOver.leave('objCtrl', { flat_no })
    return this.shell.navigation.changeModWithView(screen, 'create')
  }

  editTenant(): void {
    this.tenant.edit(this.unit.currentTenant.value?.tenant)
    this.page.showAbove('tenant')
  }

  async saveTenant(): Promise<void> {
    const unit = this.unit.userObj.value
    if (!unit || !this.tenant.isValid()) return
    if (!(await this.tenant.addTenant(this.tenant.tenancy(unit.flat_no)))) return
    this.unitsChanged()
    if (this.page.view === 'tenant') await this.unitView(unit)
  }

  async moveOutTenant(): Promise<void> {
    if (await this.unit.moveOutTenant()) this.page.show('read')
  }

  async editUserApproval(request: Approval): Promise<void> {
    if (request.type === 'USER_REGISTRATION') return this.approvals.openByFormSrv(request)
    this.form.editRequest(request.id, request.data[0] ?? {})
    this.page.showAbove('update-approval')
  }

  /** Sends the form to wait for approval, or corrects the request that it shows. */
  async addResidentForApproval(): Promise<void> {
    const record = this.form.forApproval()
    if (record && (await this.approvals.saveUnit(record, this.form.requestId))) this.page.show('read-approval')
  }

  async approveUser(request: Approval): Promise<void> {
    if (await this.approvals.approveUser(request)) this.unitsChanged()
  }

  async importAddOrUpdateUser(kind: SheetKind): Promise<void> {
    if (await importUnits(kind)) this.unitsChanged()
  }

  /** The list, and the tables from which every other screen picks units, follow a write. */
  unitsChanged(): void {
    forgetUsersAndStaff()
    void this.shell.society.reloadUsers()
    void this.list.reload()
    this.later('catch up', CATCH_UP_MS, () => Promise.all([this.shell.checkLogin(true), this.list.reload()]))
  }

  private enter(view: ViewName): void {
    if (view === 'create') this.form.emptyUser()
    if (view === 'read-approval') void this.approvals.getDateForApproval(this.approvals.filter)
  }
}
