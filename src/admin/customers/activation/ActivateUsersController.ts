import { DataService } from '@/common/http/DataService'
import { hasNoError, getReplyMessage } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { Rights } from '@/common/rights/hasRight'
import { isFlagSet, type Flag, type UserEntry } from '@/common/society/records'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { popupMsg } from '@/common/ui/messages'
import { queryString } from '@/common/ui/search/queryString'
import type { Search, SearchValue } from '@/common/ui/search/searchKinds'
import { UnitScreen } from '../UnitScreen'

export interface ActivationRow extends UserEntry {
  /** Set if a password has already been sent. */
  activated?: Flag
  activated_at?: string | null
  last_login?: unknown
}

/** Returns the results of sending passwords, one line per user. The service sends each result as a text or a record. */
function formatSendingResults(sendingResults: unknown): string[] {
  const formatSendingResult = (sendingResult: unknown) =>
    sendingResult && typeof sendingResult === 'object' ? Object.values(sendingResult).join(', ') : String(sendingResult)
  if (!sendingResults || typeof sendingResults !== 'object') return sendingResults ? [String(sendingResults)] : []
  return Array.isArray(sendingResults)
    ? sendingResults.map(formatSendingResult)
    : Object.entries(sendingResults).map(([user, sendingResult]) => `${user}: ${formatSendingResult(sendingResult)}`)
}

/** Sends sign-in passwords to the owners and tenants of units. */
export class ActivateUsersController extends UnitScreen {
  search: Search = { kind: 'All', values: [] }
  nonLoggedin = false
  nonActive = false
  readonly activationSelection = { owner: '1', tenant: '0' }
  readonly users = this.addController(new LoadedList<ActivationRow>(this.getNonLoginUsers, this.matchesFilters))

  /** On this screen, `update` allows the person to send passwords. The right `UACT` is enough for this. */
  override get rights(): Rights {
    return { ...super.rights, update: super.rights.update || this.hasPermission('UACT', 'U') }
  }

  override start(): void {
    void this.dataLoad()
  }

  async searchItems(kind: string, values: SearchValue[]): Promise<void> {
    if (kind !== 'All' && !values.length) return popupMsg({ info: LANG.PLEASE_SELECT_INPUT })
    this.search = { kind, values }
    await this.dataLoad()
  }

  async sendActivation(): Promise<void> {
    const { table } = this.users
    const ids = table.picked.map(({ id }) => id).sort((one, other) => one - other)
    if (!validateForm([[!ids.length, LANG.PLEASE_SELECT_USER_TO_SEND_ACTIVATION]])) return
    const body = { ids: ids.map(String), ...this.activationSelection }
    const sendPasswords = () => DataService.postRequest('sendPasswordToUsers', body)
    const reply = await this.sendWrite('passwords', sendPasswords, { isAccepted: hasNoError, successText: false })
    if (!reply) return
    const sendingResults = formatSendingResults(reply.data)
    popupMsg(
      sendingResults.length
        ? { multiDefault: sendingResults }
        : { info: getReplyMessage(reply) ?? LANG.PASSWORDS_REQUESTED },
    )
    const idsPickedMeanwhile = new Set(table.picked.flatMap(({ id }) => (ids.includes(id) ? [] : id)))
    await this.dataLoad()
    table.picked = table.matchingRows.filter(({ id }) => idsPickedMeanwhile.has(id))
  }

  private matchesFilters(row: ActivationRow): boolean {
    return !(this.nonLoggedin && row.last_login) && !(this.nonActive && isFlagSet(row.activated))
  }

  private async dataLoad(): Promise<void> {
    this.nonLoggedin = this.nonActive = false
    await this.users.load()
  }

  private getNonLoginUsers() {
    const { query = '' } = queryString(this.search.kind, this.search.values.slice(0, 1))
    return DataService.getRequest(`getNonLoginUsers${query}`)
  }
}
