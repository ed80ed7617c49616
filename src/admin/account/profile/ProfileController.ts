/*
 * Lets a signed-in person view and edit their own profile, change their password and set
 * notification sounds. `start` loads what the screen shows. Editing fetches a fresh record, turns
 * it into form fields and keeps just the changed answers as edits. Saving fetches the record once
 * more, lays the edits over it and sends the whole result, after which the displayed copies are
 * refreshed.
 */
import { CONSTANTS } from '@/common/constants'
import { normalizePhone } from '@/common/format/normalizePhone'
import { loadOrThrow, throwRecordGone } from '@/common/http/currentVersion'
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { isFlagSet, type Flag, type UserEntry } from '@/common/society/records'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { createForm } from '@/common/ui/inputs/fields'
import { createPatternChecks } from '@/admin/blocks/contactChecks'
import { isResidentRole } from '@/admin/menu'
import { flatCategories } from '@/admin/services/flatCategories'
import { getChangedFields } from '@/admin/settings/settingsEntries'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { LastRecords } from '@/admin/customers/units/unit/LastRecords'
import { toProfileForm, createProfileBody, createProfileFields, type ProfileEdits } from './profileForm'
import { SoundsController } from './SoundsController'

export interface OwnUserRecord extends UserEntry {
  email?: string | null
  alt_phone_no?: string | null
  flat_category?: number | null
  home_away?: Flag
}

const PATTERNS = { name: CONSTANTS.USERNAME, email: CONSTANTS.EMAIL }
/** A phone number with the code of a country other than India. */
const FOREIGN_PHONE = /^\+(?!91)\d+$/

const requestOwnRecord = () => DataService.getRequest<OwnUserRecord>('userDetail')
/**
 * A reply without an id counts as no record, both when the screen loads and just before a save.
 */
const getRecordIfValid = (reply: OwnUserRecord) => (reply.id ? reply : undefined)

export class ProfileController extends AdminScreen {
  readonly ownRecord = this.addController(new LoadedRecord(requestOwnRecord, getRecordIfValid))
  readonly sounds = this.addController(new SoundsController())
  readonly lastRecords = this.addController(new LastRecords())

  get hasResidentRole(): boolean {
    return isResidentRole(this.loggedinUser)
  }

  override start(): void {
    // `allSettled` doesn't reject when one load fails, so the other loads go on and no rejection
    // is left unhandled here.
    void Promise.allSettled([this.ownRecord.load(), flatCategories.load(), this.sounds.getNotificationSound()])
  }

  /** Loads the record again, so that the form begins with the latest values. */
  async editUser(): Promise<void> {
    const record = await this.getAcceptedReply('edit', requestOwnRecord(), {
      isAccepted: (reply) => Boolean(reply?.id),
    })
    if (!record) return
    const profile = toProfileForm(record)
    const fields = createProfileFields(profile, this.hasResidentRole)
    await openPrompt({
      heading: LANG.UPDATE_PROFILE_DETAIL,
      fields,
      okLabel: LANG.SAVE,
      onSave: (form) => {
        // `createForm(fields)` gives the initial answers again for the comparison. The checks
        // below use `in edits` to tell whether a field was changed.
        const edits: ProfileEdits = getChangedFields(createForm(fields), form)
        // The person signs in with the phone number or the email address, so one of them must remain.
        const phone = normalizePhone(form.phoneNo)
        // This applies only if the phone or email was edited, so a person who has neither can
        // still change other fields, such as the name.
        const lacksPhoneAndEmail = ('phoneNo' in edits || 'email' in edits) && !phone && !form.email
        // An unchanged number isn't checked, so an old stored value can't block other edits. A
        // number such as +442079460000 passes through FOREIGN_PHONE, while one that starts with
        // +91 must match CONSTANTS.PHONE.
        const isInvalidPhone = 'phoneNo' in edits && phone && !CONSTANTS.PHONE.test(phone) && !FOREIGN_PHONE.test(phone)
        const isValid = validateForm([
          [!Object.keys(edits).length, LANG.PROFILE_UNCHANGED],
          [lacksPhoneAndEmail, LANG.EITHER_MOBILE_NO_OR_EMAIL_IS_MANDATORY, 'phoneNo'],
          [isInvalidPhone, LANG.PLEASE_ENTER_VALID_MOBILE_NUMBER, 'phoneNo'],
          ...createPatternChecks(edits, PATTERNS),
        ])
        // An invalid form gives false before `updateProfile` is called, so nothing is sent.
        return isValid && this.updateProfile(edits)
      },
    })
  }

  async changePassword(): Promise<void> {
    const path = isFlagSet(this.loggedinUser.tenant) ? 'v1/changetenantpassword' : 'v1/changePassword'
    await openPrompt({
      heading: LANG.CHANGE_PASSWORD,
      fields: {
        old_password: { type: 'password', label: LANG.CURRENT_PASSWORD, wide: true },
        new_password: { type: 'password', label: LANG.NEW_PASSWORD, wide: true },
        cpassword: { type: 'password', label: LANG.CONFIRM_PASSWORD, wide: true },
      },
      okLabel: LANG.SAVE,
      // `&&` stops at a mismatch, so no request is sent and the person can correct the same
      // dialog. Otherwise the whole form is posted, including `cpassword`.
      onSave: (form) =>
        validateForm([[form.new_password !== form.cpassword, LANG.PASSWORD_MISMATCH, 'cpassword']]) &&
        this.sendWrite('password', () => DataService.postRequest(path, form), { isAccepted: hasNoError }),
    })
  }

  private async updateProfile(edits: ProfileEdits): Promise<boolean> {
    const sendOptions = { isAccepted: hasNoError, successText: CONSTANTS.MSG_UPD_SUC }
    // The body contains the whole profile, so it is built on the record as it is now, not as it
    // was when the form opened. If the email was changed elsewhere while the person edited only
    // the name, the new email is sent back instead of being overwritten with the old one.
    const save = async () => {
      const latestRecord = await loadOrThrow(requestOwnRecord())
      return DataService.putRequest(
        'updateUser',
        createProfileBody(toProfileForm(getRecordIfValid(latestRecord) ?? throwRecordGone(latestRecord)), edits),
      )
    }
    if (!(await this.sendWrite('profile', save, sendOptions))) return false
    // Neither refresh is awaited, so the result doesn't wait for them or depend on their success.
    void this.shell.profile.updateUserProfile()
    void this.ownRecord.load()
    return true
  }
}
