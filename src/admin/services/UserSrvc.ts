import { API_URL, CONSTANTS } from '@/common/constants'
import { today } from '@/common/format/dates'
import { toCamel } from '@/common/format/wording'
import { DataService } from '@/common/http/DataService'
import { isList, isNoError, rowsOf, type ApiReply } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller, type Report } from '@/common/screen/Controller'
import { withEmptied } from '@/common/society/jsonFields'
import { reasonsOf } from '@/common/society/reasonsOf'
import { isSet, type Flag } from '@/common/society/records'
import { ask } from '@/common/ui/dialogs/ask'
import { popupMsg } from '@/common/ui/messages'

export const alphabetOptions = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ']

/** The operations that the screens of residents and staff share. Each tells its outcome; the screen does the rest. */
export class UserSrvc extends Controller {
  /** The last new user was held back with a warning, which the screen may offer to overrule. */
  warning = false

  async dataLoad<User>(path: string): Promise<User[] | undefined> {
    const reply = await this.read('users', DataService.getRequest(path), { accepted: isList, place: 'panel' })
    if (!reply) return undefined
    const { rows } = rowsOf<User>(reply)
    if (!rows.length) popupMsg({ info: CONSTANTS.MSG_NO_DATA })
    return rows
  }

  /** Bans a user, or lifts the ban. */
  changeStatus(
    { id, banned }: { id: number; banned?: Flag },
    first?: Report<ApiReply>['first'],
  ): Promise<ApiReply | undefined> {
    const path = isSet(banned) ? 'unbanUser' : 'banUser'
    return this.send(`ban ${id}`, () => DataService.postRequest(path, { userId: [id] }), { first, repeatable: true })
  }

  /** `record` gives the whole record, with the changes laid over what is stored by then. */
  updateUser(id: number, record: () => Promise<object>): Promise<ApiReply | undefined> {
    return this.send(`user ${id}`, async () => DataService.putRequest('updateUser', withEmptied(await record())), {
      accepted: isNoError,
      success: CONSTANTS.MSG_UPD_SUC,
      failure: reasonsOf,
    })
  }

  addUser(newUser: object, first?: Report<ApiReply>['first']): Promise<ApiReply | undefined> {
    const register = async () => {
      const reply = await DataService.postRequest('register', newUser)
      this.warning = reply.status === 'warning'
      return reply
    }
    return this.send('new user', register, {
      first,
      accepted: (reply) => isNoError(reply) && !this.warning,
      success: CONSTANTS.MSG_ADD_SUC,
      failure: (reply) => (this.warning ? undefined : reasonsOf(reply)),
      place: (display) => popupMsg(this.warning ? { warning: display.error } : display),
    })
  }

  /** The request names only the unit: the report's `first` can see to it that the same tenant still lives there. */
  async moveOutTenant(
    { name, flat_no }: { name: string; flat_no: string },
    report?: Pick<Report<ApiReply>, 'first' | 'thenRead'>,
  ): Promise<boolean> {
    const answers = await ask({
      heading: LANG.MOVE_OUT,
      lines: [fill(LANG.CONFIRM_MOVE_OUT, { name, unit: flat_no })],
      fields: {
        remarks: { type: 'lines', label: LANG.REMARKS, needed: true },
        date: { type: 'date', label: LANG.MOVE_OUT_DATE, value: today() },
      },
      ok: LANG.MOVE_OUT,
      danger: true,
      save: ({ remarks, date }) => {
        const body = { flat_no, move_out: date || today(), remarks }
        const moveOut = () => DataService.postRequest(API_URL.USER.TENANT_MOVE_OUT, body)
        return this.send(`move out ${flat_no}`, moveOut, report)
      },
    })
    return Boolean(answers)
  }
}

/** A user's record under the names that the edit form and its request use. */
export function editUserObj(record: object): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(record).map(([key, value]) => {
      const name = toCamel(key)
      return [
        name === 'irnData' ? 'irn_data' : name,
        name === 'phoneNo' || name === 'altPhoneNo' ? phone(value) : value,
      ]
    }),
  )
}

/** A number, unless that would lose a leading zero, a plus or anything else of it. */
function phone(value: unknown): unknown {
  const number = parseInt(String(value), 10)
  return String(number) === value ? number : value
}
