import { currentRecord } from '@/admin/customers/currentRecord'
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
import { getFlatTenant, stillLivesThere, tenantFacts } from '../tenant/tenantRecord'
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

  /** Status 1 lets the owner or the tenant sign in, 0 does not. */
  async openLoginDisableConfirm(user: Pick<Unit, 'user_id' | 'activated'>, status: 0 | 1, isTenant = false) {
    const words = { action: status ? LANG.ENABLE : LANG.DISABLE, holder: isTenant ? LANG.TENANT : LANG.OWNER }
    if (!(await confirmed([fill(LANG.CONFIRM_LOGIN_CHANGE, words)]))) return
    const disableUser = () => DataService.postRequest('disableUser', { user_id: user.user_id, status })
    if (await this.send(`login ${user.user_id}`, disableUser, { place: 'snackbar' })) user.activated = status
  }

  async markVacant(unit: Unit, vacant: 0 | 1): Promise<void> {
    if (vacant && isSet(unit.tenant) && !(await confirmed([LANG.CONFIRM_VACANT_WHILE_LET]))) return
    const mark = async () => {
      const now = await currentRecord(unit, getUserDetails<Unit>(unit.id))
      // Either mark would drop the tenant whom a colleague has entered since.
      if (isSet(now.tenant) && !isSet(unit.tenant)) throw new Outdated(LANG.RECORD_HAS_CHANGED)
      return DataService.putRequest('markvacant', { id: unit.id, vacant })
    }
    if (!(await this.send(`vacancy ${unit.id}`, mark, { place: 'snackbar' }))) return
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
    const name = this.currentTenant.value?.tenant?.name ?? ''
    const tenant = { name, flat_no: this.flatNo }
    const movedOut = await this.users.moveOutTenant(tenant, () => stillLivesThere(tenant))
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
