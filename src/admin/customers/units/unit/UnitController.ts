import { getUserDetails } from '@/admin/services/getUserDetails'
import { UserSrvc } from '@/admin/services/UserSrvc'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isList, Outdated, rowsOf } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Loaded } from '@/common/screen/Loaded'
import { reasonsOf } from '@/common/society/reasonsOf'
import { isSet, unitLabel } from '@/common/society/records'
import { confirmDeletion, confirmed } from '@/common/ui/dialogs/ask'
import { showDetail, showTableDetail } from '@/common/ui/dialogs/details'
import { openUnitRemarks } from '@/admin/customers/unit-remarks/openUnitRemarks'
import { getFlatTenant, refuseIfMovedOut, tenantFacts, type Tenant } from '../tenant/tenantRecord'
import { currentUnit } from '../owner'
import { readUnit, type Unit } from '../unitRecord'
import { LastRecords } from './LastRecords'
import { meterFacts, ownerFacts, unitFacts } from './unitFacts'

/** The unit on view with its current tenant, and what can be done to one unit without a form. */
export class UnitController extends LastRecords {
  /** A key of `UNIT_TABS`. */
  tab = 'record'
  private id = 0
  private flatNo = ''
  private readonly users = this.has(new UserSrvc())

  readonly userObj = this.has(new Loaded(this.getUnit, (reply) => (reply.id ? readUnit(reply) : undefined)))
  readonly currentTenant = this.has(
    new Loaded(
      () => getFlatTenant(this.flatNo),
      (found) => found,
    ),
  )

  constructor(private readonly changed: () => void) {
    super()
  }

  async open(id: number): Promise<void> {
    if (id !== this.id) this.tab = 'record'
    this.id = id
    await this.userObj.load()
  }

  override readAgain(): void {
    super.readAgain()
    void this.refresh()
  }

  async openUserDetail(id: number): Promise<void> {
    const sent = await this.read('dialog', getUserDetails<Unit>(id), { accepted: (reply) => Boolean(reply?.id) })
    if (!sent) return
    const unit = readUnit(sent)
    const tenant = { name: unit.alt_name ?? undefined, phone_no: unit.alt_phone_no, email: unit.alt_email }
    const facts = [...ownerFacts(unit), ...unitFacts(unit), ...tenantFacts(tenant), ...meterFacts(unit)]
    void showDetail(LANG.USER_DETAIL, Object.fromEntries(facts))
  }

  async showUnitHistory({ flat_no }: Unit): Promise<void> {
    const request = DataService.getRequest(at`getUsersTransferData/${flat_no}`)
    const reply = await this.read('dialog', request, { accepted: isList })
    if (reply) void showTableDetail(LANG.UNIT_HISTORY, rowsOf<object>(reply).rows)
  }

  async showUnitRemarkPopup(unit: Unit): Promise<void> {
    await this.newest('dialog', openUnitRemarks(fill(LANG.REMARKS_ON_UNIT, { unit: unitLabel(unit) }), unit.flat_no))
  }

  /** Status 1 lets the owner or, where one is given, the tenant sign in; 0 does not. */
  async openLoginDisableConfirm(unit: Unit, status: 0 | 1, tenant?: Tenant): Promise<void> {
    const shown = { ...unit }
    const { user_id } = tenant ?? unit
    const words = { action: status ? LANG.ENABLE : LANG.DISABLE, holder: tenant ? LANG.TENANT : LANG.OWNER }
    if (!(await confirmed([fill(LANG.CONFIRM_LOGIN_CHANGE, words)]))) return
    const first = () => (tenant ? refuseIfMovedOut(tenant, unit.flat_no) : currentUnit(shown))
    const disableUser = () => DataService.postRequest('disableUser', { user_id, status })
    const done = await this.send(`login ${user_id}`, disableUser, { first, repeatable: true, place: 'snackbar' })
    if (done && !tenant) unit.activated = status
  }

  async markVacant(unit: Unit, vacant: 0 | 1): Promise<void> {
    const shown = { ...unit }
    if (vacant && isSet(unit.tenant) && !(await confirmed([LANG.CONFIRM_VACANT_WHILE_LET]))) return
    const mark = async () => {
      const now = await currentUnit(shown)
      // Either mark would drop the tenant whom a colleague has entered since.
      if (isSet(now.tenant) && !isSet(shown.tenant)) throw new Outdated(LANG.RECORD_HAS_CHANGED)
      return DataService.putRequest('markvacant', { id: unit.id, vacant })
    }
    if (!(await this.send(`vacancy ${unit.id}`, mark, { repeatable: true, place: 'snackbar' }))) return
    Object.assign(unit, { tenant: 0, is_vacant: vacant })
    this.changed()
    if (unit === this.userObj.value) await this.currentTenant.load()
  }

  async openConfirmForDeleteUser({ id, flat_no }: Unit): Promise<boolean> {
    if (!(await confirmDeletion([LANG.DO_YOU_WANT_TO_DELETE_UNIT_NO + flat_no]))) return false
    const deleteUser = () => DataService.deleteRequest(at`deleteUser/${id}`)
    const deleted = Boolean(await this.send(`delete ${id}`, deleteUser, { failure: reasonsOf }))
    if (deleted) this.changed()
    return deleted
  }

  async moveOutTenant(): Promise<boolean> {
    const { flatNo: flat_no } = this
    const { tenant = {} } = this.currentTenant.value ?? {}
    const first = () => refuseIfMovedOut(tenant, flat_no)
    const movedOut = await this.users.moveOutTenant({ name: tenant.name ?? '', flat_no }, { first })
    if (movedOut) this.changed()
    return movedOut
  }

  /** Changes the unit in place, since a form may be open over it. */
  private async refresh(): Promise<void> {
    const unit = this.userObj.value
    if (!unit) return
    const outcome = await this.outcomeOf('again', getUserDetails<Unit>(unit.id), (reply) => Boolean(reply?.id))
    if (!outcome?.reply || unit !== this.userObj.value) return
    Object.assign(unit, readUnit(outcome.reply))
    await this.currentTenant.load()
  }

  /** Also loads the tenant, which takes the unit's number from this reply. */
  private async getUnit(): Promise<Unit> {
    const { id } = this
    const unit = await getUserDetails<Unit>(id)
    if (id === this.id && unit?.id) {
      this.flatNo = unit.flat_no
      void this.currentTenant.load()
    }
    return unit
  }
}
