import { getUserDetails } from '@/admin/services/getUserDetails'
import { UserSrvc } from '@/admin/services/UserSrvc'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, OutdatedError, parseListReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { getRefusalReasons } from '@/common/society/refusalReasons'
import { isFlagSet, getUnitLabel } from '@/common/society/records'
import { confirmDeletion, confirmWarning } from '@/common/ui/dialogs/ask'
import { showDetail, showTableDetail } from '@/common/ui/dialogs/details'
import { openUnitRemarks } from '@/admin/customers/unit-remarks/openUnitRemarks'
import { getFlatTenant, abortIfTenantChanged, getTenantFacts, type Tenant } from '../tenant/tenantRecord'
import { loadUnitOrAbortIfSold } from '../ownerChecks'
import { parseUnit, type Unit } from '../unitRecord'
import { LastRecords } from './LastRecords'
import { getUnitMeterFacts, getOwnerFacts, getUnitFacts } from './unitFacts'

/** Loads the displayed unit and its tenant, and handles the actions that need no form. */
export class UnitController extends LastRecords {
  /** A key of `UNIT_TABS`. */
  tab = 'record'
  private unitId = 0
  private flatNo = ''
  private readonly userService = this.addController(new UserSrvc())

  readonly userObj = this.addController(
    new LoadedRecord(this.loadUnitAndTenant, (reply) => (reply.id ? parseUnit(reply) : undefined)),
  )
  readonly currentTenant = this.addController(
    new LoadedRecord(
      () => getFlatTenant(this.flatNo),
      (reply) => reply,
    ),
  )

  constructor(private readonly onChange: () => void) {
    super()
  }

  async openUnit(id: number): Promise<void> {
    if (id !== this.unitId) this.tab = 'record'
    this.unitId = id
    await this.userObj.load()
  }

  override reloadShownData(): void {
    super.reloadShownData()
    void this.refreshUnit()
  }

  async openUserDetail(id: number): Promise<void> {
    const reply = await this.getAcceptedReply('dialog', getUserDetails<Unit>(id), {
      isAccepted: (reply) => Boolean(reply?.id),
    })
    if (!reply) return
    const unit = parseUnit(reply)
    const tenant = { name: unit.alt_name ?? undefined, phone_no: unit.alt_phone_no, email: unit.alt_email }
    const facts = [...getOwnerFacts(unit), ...getUnitFacts(unit), ...getTenantFacts(tenant), ...getUnitMeterFacts(unit)]
    void showDetail(LANG.USER_DETAIL, Object.fromEntries(facts))
  }

  async showUnitHistory({ flat_no }: Unit): Promise<void> {
    const request = DataService.getRequest(encodedPath`getUsersTransferData/${flat_no}`)
    const reply = await this.getAcceptedReply('dialog', request, { isAccepted: containsList })
    if (reply) void showTableDetail(LANG.UNIT_HISTORY, parseListReply<object>(reply).rows)
  }

  async showUnitRemarkPopup(unit: Unit): Promise<void> {
    await this.getResultIfLatest(
      'dialog',
      openUnitRemarks(insertValues(LANG.REMARKS_ON_UNIT, { unit: getUnitLabel(unit) }), unit.flat_no),
    )
  }

  /** Status 1 enables the login of the tenant, or of the owner if no tenant is given. Status 0 disables it. */
  async openLoginDisableConfirm(unit: Unit, status: 0 | 1, tenant?: Tenant): Promise<void> {
    const displayedUnit = { ...unit }
    const { user_id } = tenant ?? unit
    const textValues = { action: status ? LANG.ENABLE : LANG.DISABLE, holder: tenant ? LANG.TENANT : LANG.OWNER }
    if (!(await confirmWarning([insertValues(LANG.CONFIRM_LOGIN_CHANGE, textValues)]))) return
    const checkHolder = () =>
      tenant ? abortIfTenantChanged(tenant, unit.flat_no) : loadUnitOrAbortIfSold(displayedUnit)
    const disableUser = () => DataService.postRequest('disableUser', { user_id, status })
    const reply = await this.sendWrite(`login ${user_id}`, disableUser, {
      beforeRequest: checkHolder,
      isRepeatable: true,
      place: 'snackbar',
    })
    if (reply && !tenant) unit.activated = status
  }

  async markVacant(unit: Unit, vacant: 0 | 1): Promise<void> {
    const displayedUnit = { ...unit }
    if (vacant && isFlagSet(unit.tenant) && !(await confirmWarning([LANG.CONFIRM_VACANT_WHILE_LET]))) return
    const sendVacancy = async () => {
      const latestUnit = await loadUnitOrAbortIfSold(displayedUnit)
      // The request always removes the tenant. So it is not sent if a colleague has entered a tenant meanwhile.
      if (isFlagSet(latestUnit.tenant) && !isFlagSet(displayedUnit.tenant))
        throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
      return DataService.putRequest('markvacant', { id: unit.id, vacant })
    }
    if (!(await this.sendWrite(`vacancy ${unit.id}`, sendVacancy, { isRepeatable: true, place: 'snackbar' }))) return
    Object.assign(unit, { tenant: 0, is_vacant: vacant })
    this.onChange()
    if (unit === this.userObj.value) await this.currentTenant.load()
  }

  async openConfirmForDeleteUser({ id, flat_no }: Unit): Promise<boolean> {
    if (!(await confirmDeletion([LANG.DO_YOU_WANT_TO_DELETE_UNIT_NO + flat_no]))) return false
    const deleteUser = () => DataService.deleteRequest(encodedPath`deleteUser/${id}`)
    const isDeleted = Boolean(await this.sendWrite(`delete ${id}`, deleteUser, { failureText: getRefusalReasons }))
    if (isDeleted) this.onChange()
    return isDeleted
  }

  async moveOutTenant(): Promise<boolean> {
    const { flatNo: flat_no } = this
    const { tenant = {} } = this.currentTenant.value ?? {}
    const checkTenant = () => abortIfTenantChanged(tenant, flat_no)
    const hasMovedOut = await this.userService.moveOutTenant(
      { name: tenant.name ?? '', flat_no },
      { beforeRequest: checkTenant },
    )
    if (hasMovedOut) this.onChange()
    return hasMovedOut
  }

  /** Changes the existing object, because an open form may be using it. */
  private async refreshUnit(): Promise<void> {
    const unit = this.userObj.value
    if (!unit) return
    const outcome = await this.getReplyOrFailureReason('again', getUserDetails<Unit>(unit.id), (reply) =>
      Boolean(reply?.id),
    )
    if (!outcome?.reply || unit !== this.userObj.value) return
    Object.assign(unit, parseUnit(outcome.reply))
    await this.currentTenant.load()
  }

  /** Also loads the tenant, because the request for the tenant needs the unit's number from this reply. */
  private async loadUnitAndTenant(): Promise<Unit> {
    const { unitId } = this
    const unit = await getUserDetails<Unit>(unitId)
    if (unitId === this.unitId && unit?.id) {
      this.flatNo = unit.flat_no
      void this.currentTenant.load()
    }
    return unit
  }
}
