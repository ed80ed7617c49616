import { CONSTANTS } from '@/common/constants'
import { plainPhone } from '@/common/format/plainPhone'
import { beforehand, gone } from '@/common/http/current'
import { DataService } from '@/common/http/DataService'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Loaded } from '@/common/screen/Loaded'
import { isSet, type Flag, type UserEntry } from '@/common/society/records'
import { ask } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
import { blankForm } from '@/common/ui/inputs/fields'
import { patternChecks } from '@/admin/blocks/contactChecks'
import { livesHere } from '@/admin/menu'
import { flatCategories } from '@/admin/services/flatCategories'
import { differences } from '@/admin/settings/entries'
import { Screen } from '@/admin/shell/Screen'
import { LastRecords } from '@/admin/customers/units/unit/LastRecords'
import { editedProfile, profileBody, profileFields, type ProfileEdits } from './profileForm'
import { SoundsController } from './SoundsController'

export interface OwnRecord extends UserEntry {
  email?: string | null
  alt_phone_no?: string | null
  flat_category?: number | null
  home_away?: Flag
}

const PATTERNS = { name: CONSTANTS.USERNAME, email: CONSTANTS.EMAIL }
/** With another country's code. */
const FOREIGN = /^\+(?!91)\d+$/

const userDetail = () => DataService.getRequest<OwnRecord>('userDetail')
const recordIn = (reply: OwnRecord) => (reply.id ? reply : undefined)

/** The signed-in user's own record, password and notification sounds. */
export class ProfileController extends Screen {
  readonly record = this.has(new Loaded(userDetail, recordIn))
  readonly sounds = this.has(new SoundsController())
  readonly last = this.has(new LastRecords())

  get livesHere(): boolean {
    return livesHere(this.loggedinUser)
  }

  override start(): void {
    void Promise.allSettled([this.record.load(), flatCategories.load(), this.sounds.getNotificationSound()])
  }

  /** The whole record is sent back, so the edits are laid over a fresh one. */
  async editUser(): Promise<void> {
    const record = await this.read('edit', userDetail(), { accepted: (reply) => Boolean(reply?.id) })
    if (!record) return
    const profile = editedProfile(record)
    const fields = profileFields(profile, this.livesHere)
    await ask({
      heading: LANG.UPDATE_PROFILE_DETAIL,
      fields,
      ok: LANG.SAVE,
      save: (form) => {
        const edits: ProfileEdits = differences(blankForm(fields), form)
        // One signs in with either.
        const phone = plainPhone(form.phoneNo)
        const isLeftOut = ('phoneNo' in edits || 'email' in edits) && !phone && !form.email
        const isWrong = 'phoneNo' in edits && phone && !CONSTANTS.PHONE.test(phone) && !FOREIGN.test(phone)
        const isValid = passes([
          [!Object.keys(edits).length, LANG.PROFILE_UNCHANGED],
          [isLeftOut, LANG.EITHER_MOBILE_NO_OR_EMAIL_IS_MANDATORY, 'phoneNo'],
          [isWrong, LANG.PLEASE_ENTER_VALID_MOBILE_NUMBER, 'phoneNo'],
          ...patternChecks(edits, PATTERNS),
        ])
        return isValid && this.updateProfile(edits)
      },
    })
  }

  async changePassword(): Promise<void> {
    const path = isSet(this.loggedinUser.tenant) ? 'v1/changetenantpassword' : 'v1/changePassword'
    await ask({
      heading: LANG.CHANGE_PASSWORD,
      fields: {
        old_password: { type: 'password', label: LANG.CURRENT_PASSWORD, wide: true },
        new_password: { type: 'password', label: LANG.NEW_PASSWORD, wide: true },
        cpassword: { type: 'password', label: LANG.CONFIRM_PASSWORD, wide: true },
      },
      ok: LANG.SAVE,
      save: (pwd) =>
        passes([[pwd.new_password !== pwd.cpassword, LANG.PASSWORD_MISMATCH, 'cpassword']]) &&
        this.send('password', () => DataService.postRequest(path, pwd), { accepted: isNoError }),
    })
  }

  private async updateProfile(edits: ProfileEdits): Promise<boolean> {
    const report = { accepted: isNoError, success: CONSTANTS.MSG_UPD_SUC }
    const save = async () => {
      const now = await beforehand(userDetail())
      return DataService.putRequest('updateUser', profileBody(editedProfile(recordIn(now) ?? gone(now)), edits))
    }
    if (!(await this.send('profile', save, report))) return false
    void this.shell.profile.updateUserProfile()
    void this.record.load()
    return true
  }
}
