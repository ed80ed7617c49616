import { CONSTANTS } from '@/common/constants'
import { encodedPath } from '@/common/http/address'
import { throwRecordGone, findSameRecord } from '@/common/http/current'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/quietly'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { getSignedInUser } from '@/common/session/session'
import { validateForm } from '@/common/ui/inputs/checks'
import { isValidContact } from '../roles/contactFields'
import { MOST_MEMBERS, updateBody, type Member } from './memberRecord'

export interface Household {
  /** Of the role group that members get. */
  roleId?: number
  members: Member[]
}

const EDITED = ['name', 'phone_no', 'email', 'relation'] as const

export class MemberFormController extends Controller {
  newUser: Member = {}
  stored: Member = {}
  /** A picked photo, as a data URL. */
  imageMember?: string
  emailMsg?: string
  phoneMsg?: string

  edit(member: Member): void {
    this.stored = member
    this.newUser = { ...member }
    this.imageMember = this.emailMsg = this.phoneMsg = undefined
    this.cancelPending('email', 'phone')
  }

  async isEmailExist(): Promise<void> {
    const { email } = this.newUser
    this.emailMsg = undefined
    if (!email || email === this.stored.email) return this.cancelPending('email')
    this.emailMsg = await this.noteOn('email', encodedPath`isEmailExist/${email}`)
  }

  async isPhoneExist(): Promise<void> {
    const phone = String(this.newUser.phone_no ?? '')
    this.phoneMsg = undefined
    if (phone.length !== 10 || phone === String(this.stored.phone_no)) return this.cancelPending('phone')
    this.phoneMsg = await this.noteOn('phone', encodedPath`isPhoneExist/${phone}`)
  }

  get saving(): boolean {
    return this.isPending(`save ${this.stored.id}`)
  }

  /** Saves the form, as a change or as a new member. `latest` tells of the household as it is by then. */
  async addMember(latest: () => Promise<Household>): Promise<boolean> {
    if (!this.isValid()) return false
    const { id } = this.stored
    let household: Household
    const first = async () => {
      household = await latest()
      const isFull = !id && household.members.length >= MOST_MEMBERS
      return validateForm([
        [!household.roleId, LANG.MEMBER_ROLE_NOT_FOUND],
        [isFull, LANG.YOU_CAN_ONLY_ADD_UPTO_6_FAMILY_MEMBERS_PLEASE_CONTACT_ADMIN_FOR_MORE],
      ])
    }
    const unanswered = id ? LANG.MEMBER_NOT_UPDATED_PLEASE_TRY_AGAIN : LANG.MEMBER_NOT_ADDED_PLEASE_TRY_AGAIN
    return Boolean(
      await this.sendWrite(`save ${id}`, () => this.save(household), {
        beforeRequest: first,
        fallbackText: unanswered,
      }),
    )
  }

  private isValid(): boolean {
    const { name, phone_no, email, relation } = this.newUser
    const isChanged = EDITED.some((field) => (this.newUser[field] ?? '') !== (this.stored[field] ?? ''))
    const isComplete = validateForm([
      [!isChanged && !this.imageMember, LANG.NO_CHANGES_FOUND],
      [!name, LANG.PLEASE_ENTER_VALID_NAME_ONLY_ALPHABETICAL, 'name'],
      [
        name !== this.stored.name && !CONSTANTS.NAME.test(name ?? ''),
        LANG.PLEASE_ENTER_VALID_NAME_ONLY_ALPHABETICAL,
        'name',
      ],
      [!phone_no && !email, LANG.EITHER_MOBILE_NO_OR_EMAIL_IS_MANDATORY, 'phone_no'],
      [!relation, LANG.RELATION_IS_MANDATORY, 'relation'],
    ])
    return isComplete && isValidContact(this.newUser, this.stored)
  }

  /** A refused photo is the answer, and then nothing is saved. */
  private async save({ roleId, members }: Household): Promise<ApiReply> {
    const { stored, newUser } = this
    const member = stored.id
      ? mergeChanges(findSameRecord(members, stored) ?? throwRecordGone(), stored, newUser)
      : { ...newUser }
    const me = getSignedInUser().id
    const upload = this.imageMember ? await this.uploadPhoto(this.imageMember) : undefined
    if (upload && !isSuccess(upload)) return upload
    if (upload) member.image_src = upload.data?.url
    if (member.id) return DataService.putRequest('updatefamilymember', updateBody(member, me))
    const body = { ...member, role_id: roleId, is_staff: false, created_by: upload && me }
    return DataService.postRequest('addFamilyMember', body)
  }

  private uploadPhoto(file: string) {
    const { societyId, flat_no } = getSignedInUser()
    const filename = `${this.newUser.phone_no ?? ''}${flat_no ?? ''}.jpg`
    const form = { file, filename, bucketname: 'dwl-complaint-mirror' }
    return DataService.postComplaintRequest<ApiReply<{ url: string }>>(encodedPath`uploadImage/${societyId}`, form)
  }

  /** Only informs: the service itself refuses a duplicate. */
  private async noteOn(name: string, path: string): Promise<string | undefined> {
    const reply = await this.latestResult(name, ignoreFailure(DataService.getRequest(path)))
    if (reply?.status === 'error') return `${reply.message ?? ''} ${LANG.IT_MUST_BE_UNIQUE_AND_WILL_BE_USED_FOR_LOGIN}`
  }
}
