import { API_URL, CONSTANTS } from '@/common/constants'
import { today } from '@/common/format/dates'
import { toCamel } from '@/common/format/wording'
import { DataService } from '@/common/http/DataService'
import { containsList, hasNoError, parseListReply, type ApiReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller, type SendOptions } from '@/common/screen/Controller'
import { undefinedToNull } from '@/common/society/jsonFields'
import { getRefusalReasons } from '@/common/society/refusalReasons'
import { isFlagSet, type Flag } from '@/common/society/records'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { popupMsg } from '@/common/ui/messages'

export const alphabetOptions = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ']

/** Operations that the screens for residents and staff share. Each shows its result as a message. */
export class UserSrvc extends Controller {
  /**
   * Whether the service replied to the last `addUser` with a warning and did not add the user. The screen may offer to
   * add the user anyway.
   */
  warning = false

  async dataLoad<User>(path: string): Promise<User[] | undefined> {
    const reply = await this.getAcceptedReply('users', DataService.getRequest(path), {
      isAccepted: containsList,
      place: 'panel',
    })
    if (!reply) return undefined
    const { rows } = parseListReply<User>(reply)
    if (!rows.length) popupMsg({ info: CONSTANTS.MSG_NO_DATA })
    return rows
  }

  /** Bans a user, or lifts the ban. */
  changeStatus(
    { id, banned }: { id: number; banned?: Flag },
    beforeRequest?: SendOptions<ApiReply>['beforeRequest'],
  ): Promise<ApiReply | undefined> {
    const path = isFlagSet(banned) ? 'unbanUser' : 'banUser'
    return this.sendWrite(`ban ${id}`, () => DataService.postRequest(path, { userId: [id] }), {
      beforeRequest,
      isRepeatable: true,
    })
  }

  /** `loadChangedRecord` returns the whole record: the latest stored version with the person's changes. */
  updateUser(id: number, loadChangedRecord: () => Promise<object>): Promise<ApiReply | undefined> {
    return this.sendWrite(
      `user ${id}`,
      async () => DataService.putRequest('updateUser', undefinedToNull(await loadChangedRecord())),
      {
        isAccepted: hasNoError,
        successText: CONSTANTS.MSG_UPD_SUC,
        failureText: getRefusalReasons,
      },
    )
  }

  addUser(newUser: object, beforeRequest?: SendOptions<ApiReply>['beforeRequest']): Promise<ApiReply | undefined> {
    const register = async () => {
      const reply = await DataService.postRequest('register', newUser)
      this.warning = reply.status === 'warning'
      return reply
    }
    return this.sendWrite('new user', register, {
      beforeRequest,
      isAccepted: (reply) => hasNoError(reply) && !this.warning,
      successText: CONSTANTS.MSG_ADD_SUC,
      failureText: (reply) => (this.warning ? undefined : getRefusalReasons(reply)),
      place: (display) => popupMsg(this.warning ? { warning: display.error } : display),
    })
  }

  /** The request contains only the unit. Use `beforeRequest` to check that the same tenant still lives there. */
  async moveOutTenant(
    { name, flat_no }: { name: string; flat_no: string },
    sendOptions?: Pick<SendOptions<ApiReply>, 'beforeRequest' | 'reloadAfterwards'>,
  ): Promise<boolean> {
    const answers = await openPrompt({
      heading: LANG.MOVE_OUT,
      lines: [insertValues(LANG.CONFIRM_MOVE_OUT, { name, unit: flat_no })],
      fields: {
        remarks: { type: 'lines', label: LANG.REMARKS, required: true },
        date: { type: 'date', label: LANG.MOVE_OUT_DATE, initialValue: today() },
      },
      okLabel: LANG.MOVE_OUT,
      isDangerous: true,
      onSave: ({ remarks, date }) => {
        const body = { flat_no, move_out: date || today(), remarks }
        const moveOut = () => DataService.postRequest(API_URL.USER.TENANT_MOVE_OUT, body)
        return this.sendWrite(`move out ${flat_no}`, moveOut, sendOptions)
      },
    })
    return Boolean(answers)
  }
}

/** Converts the field names of a user's record to those of the edit form and of the request that saves the form. */
export function editUserObj(record: object): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(record).map(([key, value]) => {
      const name = toCamel(key)
      return [
        name === 'irnData' ? 'irn_data' : name,
        name === 'phoneNo' || name === 'altPhoneNo' ? toNumberIfLossless(value) : value,
      ]
    }),
  )
}

/** Converts a text to a number, unless that would lose a character, such as a leading 0 or a plus sign. */
function toNumberIfLossless(value: unknown): unknown {
  const number = parseInt(String(value), 10)
  return String(number) === value ? number : value
}
