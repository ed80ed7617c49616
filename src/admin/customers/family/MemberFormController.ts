import { CONSTANTS } from '@/common/constants'
import { encodedPath } from '@/common/http/address'
import { throwRecordGone, findSameRecord } from '@/common/http/currentVersion'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { getSignedInUser } from '@/common/session/session'
import { validateForm } from '@/common/ui/inputs/checks'
import { validateContact } from '../roles/contactFields'
import { MAX_MEMBERS, createMemberUpdateBody, type Member } from './memberRecord'

export interface FamilyAndRole {
  /** The id of the role that every new family member gets. */
  memberRoleId?: number
  members: Member[]
}

const EDITABLE_FIELDS = ['name', 'phone_no', 'email', 'relation'] as const

export class MemberFormController extends Controller {
  newUser: Member = {}
  storedMember: Member = {}
  /** The photo that the person has picked, as a data URL. */
  imageMember?: string
  emailMsg?: string
  phoneMsg?: string

  startEditing(member: Member): void {
    this.storedMember = member
    this.newUser = { ...member }
    this.imageMember = this.emailMsg = this.phoneMsg = undefined
    this.cancelReadsAndTimers('email', 'phone')
  }

  async isEmailExist(): Promise<void> {
    const { email } = this.newUser
    this.emailMsg = undefined
    if (!email || email === this.storedMember.email) return this.cancelReadsAndTimers('email')
    this.emailMsg = await this.loadDuplicateWarning('email', encodedPath`isEmailExist/${email}`)
  }

  async isPhoneExist(): Promise<void> {
    const phone = String(this.newUser.phone_no ?? '')
    this.phoneMsg = undefined
    if (phone.length !== 10 || phone === String(this.storedMember.phone_no)) return this.cancelReadsAndTimers('phone')
    this.phoneMsg = await this.loadDuplicateWarning('phone', encodedPath`isPhoneExist/${phone}`)
  }

  get isSaving(): boolean {
    return this.isPending(`save ${this.storedMember.id}`)
  }

  /** Adds a member or saves changes. First reloads the family, because somebody else may have changed it. */
  async addMember(loadFamilyAndRole: () => Promise<FamilyAndRole>): Promise<boolean> {
    if (!this.validateMember()) return false
    const { id } = this.storedMember
    let familyAndRole: FamilyAndRole
    const checkFamilyAndRole = async () => {
      familyAndRole = await loadFamilyAndRole()
      const isFamilyFull = !id && familyAndRole.members.length >= MAX_MEMBERS
      return validateForm([
        [!familyAndRole.memberRoleId, LANG.MEMBER_ROLE_NOT_FOUND],
        [isFamilyFull, LANG.YOU_CAN_ONLY_ADD_UPTO_6_FAMILY_MEMBERS_PLEASE_CONTACT_ADMIN_FOR_MORE],
      ])
    }
    const fallbackText = id ? LANG.MEMBER_NOT_UPDATED_PLEASE_TRY_AGAIN : LANG.MEMBER_NOT_ADDED_PLEASE_TRY_AGAIN
    return Boolean(
      await this.sendWrite(`save ${id}`, () => this.saveMember(familyAndRole), {
        beforeRequest: checkFamilyAndRole,
        fallbackText,
      }),
    )
  }

  private validateMember(): boolean {
    const { name, phone_no, email, relation } = this.newUser
    const isChanged = EDITABLE_FIELDS.some((field) => (this.newUser[field] ?? '') !== (this.storedMember[field] ?? ''))
    const isComplete = validateForm([
      [!isChanged && !this.imageMember, LANG.NO_CHANGES_FOUND],
      [!name, LANG.PLEASE_ENTER_VALID_NAME_ONLY_ALPHABETICAL, 'name'],
      [
        name !== this.storedMember.name && !CONSTANTS.NAME.test(name ?? ''),
        LANG.PLEASE_ENTER_VALID_NAME_ONLY_ALPHABETICAL,
        'name',
      ],
      [!phone_no && !email, LANG.EITHER_MOBILE_NO_OR_EMAIL_IS_MANDATORY, 'phone_no'],
      [!relation, LANG.RELATION_IS_MANDATORY, 'relation'],
    ])
    return isComplete && validateContact(this.newUser, this.storedMember)
  }

  private async saveMember({ memberRoleId, members }: FamilyAndRole): Promise<ApiReply> {
    const { storedMember, newUser } = this
    const member = storedMember.id
      ? mergeChanges(findSameRecord(members, storedMember) ?? throwRecordGone(), storedMember, newUser)
      : { ...newUser }
    const signedInUserId = getSignedInUser().id
    const uploadReply = this.imageMember ? await this.uploadPhoto(this.imageMember) : undefined
    if (uploadReply && !isSuccess(uploadReply)) return uploadReply
    if (uploadReply) member.image_src = uploadReply.data?.url
    if (member.id) return DataService.putRequest('updatefamilymember', createMemberUpdateBody(member, signedInUserId))
    const body = { ...member, role_id: memberRoleId, is_staff: false, created_by: uploadReply && signedInUserId }
    return DataService.postRequest('addFamilyMember', body)
  }

  private uploadPhoto(file: string) {
    const { societyId, flat_no } = getSignedInUser()
    const filename = `${this.newUser.phone_no ?? ''}${flat_no ?? ''}.jpg`
    const form = { file, filename, bucketname: 'dwl-complaint-mirror' }
    return DataService.postComplaintRequest<ApiReply<{ url: string }>>(encodedPath`uploadImage/${societyId}`, form)
  }

  /** Returns a warning if somebody else uses the phone number or e-mail address. The service then refuses the save. */
  private async loadDuplicateWarning(name: string, path: string): Promise<string | undefined> {
    const reply = await this.getResultIfLatest(name, ignoreFailure(DataService.getRequest(path)))
    if (reply?.status === 'error') return `${reply.message ?? ''} ${LANG.IT_MUST_BE_UNIQUE_AND_WILL_BE_USED_FOR_LOGIN}`
  }
}
