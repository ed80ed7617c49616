import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { CONS } from '@/common/society/fixedTables'
import { confirmDeletion } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { validateForm } from '@/common/ui/inputs/checks'
import { popupMsg } from '@/common/ui/messages'
import { isResidentRole } from '@/admin/menu'
import { UnitScreen } from '../UnitScreen'
import { MemberFormController, type FamilyAndRole } from './MemberFormController'
import type { Member } from './memberRecord'

/** Shows the family members of a resident. Residents see their own family. Staff choose a resident first. */
export class FamilyMemberController extends UnitScreen {
  /** The user id of the resident whom staff have chosen. */
  selectedUnit?: number
  private memberRoleId?: number
  private rolesRequest?: Promise<void>
  readonly memberForm = this.addController(new MemberFormController())
  readonly members = this.addController(new LoadedRecord(this.getMembers, getRowsIfList<Member>))

  get isOwnFamily(): boolean {
    return isResidentRole(this.loggedinUser)
  }

  get canEditMembers(): boolean {
    return this.isOwnFamily || this.rights.update
  }

  override start(): void {
    void this.shell.checkLogin(true)
    this.rolesRequest = this.loadRoles()
    if (this.isOwnFamily) void this.members.load()
  }

  async searchItems(resident?: number): Promise<void> {
    this.selectedUnit = resident
    if (resident) await this.members.load()
  }

  async edit(member?: Member): Promise<void> {
    if (!validateForm([[!this.isOwnFamily && !this.selectedUnit, LANG.PLEASE_SELECT_RESIDENT, 'resident']])) return
    this.memberForm.startEditing(member ?? { resident_id: this.selectedUnit })
    await openDialog(() => import('./MemberDialog.vue'), { form: this.memberForm, onSave: this.addMember })
  }

  async addMember(): Promise<boolean> {
    const isSaved = await this.memberForm.addMember(this.loadFamilyAndRole)
    if (isSaved) void this.members.reload()
    return isSaved
  }

  async deleteMember({ id, name = '' }: Member): Promise<void> {
    if (!(await confirmDeletion([LANG.DO_YOU_WANT_TO_DELETE_THIS_MEMBER, name]))) return
    const sendDeletion = () => DataService.deleteRequest(encodedPath`deleteFamilyMember/${id!}`)
    const fallbackText = LANG.RECORD_NOT_DELETED_PLEASE_TRY_AGAIN
    if (await this.sendWrite(`delete ${id}`, sendDeletion, { fallbackText })) await this.members.reload()
  }

  private async loadFamilyAndRole(): Promise<FamilyAndRole> {
    const [membersReply] = await Promise.all([this.getMembers(), this.rolesRequest])
    return {
      memberRoleId: this.memberRoleId,
      members: containsList(membersReply) ? parseListReply<Member>(membersReply).rows : [],
    }
  }

  private getMembers() {
    const { societyId, id } = this.loggedinUser
    return DataService.getRequest(encodedPath`${societyId}/${this.selectedUnit ?? id}/members`)
  }

  private async loadRoles(): Promise<void> {
    const isMemberRole = ({ name }: { name: string }) => name === CONS.ROLE_MEMBER
    const outcome = await this.getReplyOrFailureReason('roles', DataService.getRequest('getRoles'), containsList)
    if (outcome?.reason) popupMsg({ error: LANG.ROLES_NOT_LOADED_PLEASE_RELOAD_YOUR_PAGE })
    this.memberRoleId = parseListReply<{ id: number; name: string }>(outcome?.reply).rows.find(isMemberRole)?.id
  }
}
