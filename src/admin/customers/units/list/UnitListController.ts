import { markRaw } from 'vue'
import { UserSrvc } from '@/admin/services/UserSrvc'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { openWithSession } from '@/common/http/openWithSession'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { settings } from '@/common/settings'
import { globalCons, getNameTable } from '@/common/society/globalCons'
import { getUnitLabel } from '@/common/society/records'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { chooseFromList } from '@/common/ui/dialogs/choose'
import { validateForm } from '@/common/ui/inputs/checks'
import { toChoices } from '@/common/ui/inputs/selection'
import { Table } from '@/common/ui/lists/Table'
import { queryString } from '@/common/ui/search/queryString'
import { createSearchInputs, type Search, type SearchKind, type SearchValue } from '@/common/ui/search/searchKinds'
import { loadUnitOrAbortIfSold } from '../ownerChecks'
import type { Unit } from '../unitRecord'

const ALL_UNITS = '--All--'

export const getTowerAndBlockNames = () => [
  ...new Set(['tower', 'block'].flatMap((type) => Object.values(getNameTable(type)))),
]

export class UnitListController extends Controller {
  data: readonly Unit[] = []
  failure?: string
  /** The list shows the results of `search`, or the names that begin with `letter`. At first, both are undefined. */
  search?: Search
  letter?: string
  readonly table = new Table(() => this.data)
  private listPath?: string
  private readonly userService = this.addController(new UserSrvc())

  get options(): SearchKind[] {
    // `unitname` has the plain names. Names in `globalCons.users` can end with "[Occ: Tenant]", which no search finds.
    const owners = [...new Set(Object.values(getNameTable('unitname')))].map((name) => ({ name }))
    return [
      { kind: 'Flat', label: LANG.UNIT_NO, inputs: createSearchInputs('Flat', globalCons.users) },
      { kind: 'Name', label: LANG.NAME, inputs: createSearchInputs('Name', owners) },
      { kind: 'Phone', label: LANG.PHONE_NO, inputs: createSearchInputs('Phone') },
      { kind: 'Email', label: LANG.EMAIL_ID, inputs: createSearchInputs('Email') },
    ]
  }

  async searchItems(kind: string, values: readonly SearchValue[]): Promise<void> {
    const { query, message = '' } = queryString(kind, values)
    this.letter = undefined
    this.search = query ? { kind, values } : undefined
    validateForm([[!query, message]])
    await this.dataLoad(query && `usersBy${kind}${query}`)
  }

  async init(letter?: string): Promise<void> {
    this.search = undefined
    this.letter = letter ?? 'A'
    await this.dataLoad(encodedPath`usersByName/${letter ?? 'a'}`)
  }

  async reload(): Promise<void> {
    if (!this.listPath) return
    const outcome = await this.getReplyOrFailureReason('units', DataService.getRequest(this.listPath), containsList)
    if (!outcome) return
    this.failure = outcome.reason
    this.data = markRaw(parseListReply<Unit>(outcome.reply).rows)
  }

  override reloadShownData(): void {
    void this.reload()
  }

  /** Deactivates a unit's user, or activates a deactivated one. */
  async changeStatus(unit: Unit): Promise<void> {
    if (await this.userService.changeStatus(unit, () => loadUnitOrAbortIfSold(unit))) await this.reload()
  }

  async openDeactiveUsers(): Promise<void> {
    const reply = await this.getAcceptedReply('deactivated', DataService.getRequest('banUser'), {
      isAccepted: containsList,
    })
    if (!reply) return
    const pickedUsers = await chooseFromList({
      heading: LANG.LIST_OF_DEACTIVE_USERS,
      instruction: LANG.TICK_USERS_TO_ACTIVATE,
      list: parseListReply<Unit>(reply).rows,
      label: ({ name }) => name,
      detail: getUnitLabel,
      pick: 'many',
      okLabel: LANG.ACTIVATE,
    })
    if (!pickedUsers) return
    const activate = () => DataService.postRequest('unbanUser', { userId: pickedUsers.map(({ id }) => id) })
    if (await this.sendWrite('activate', activate)) await this.reload()
  }

  async exportUserDetails(): Promise<void> {
    const choices = toChoices([...getTowerAndBlockNames(), ALL_UNITS])
    await openPrompt({
      heading: LANG.EXPORT_UNIT_DATA,
      fields: { part: { type: 'choice', label: LANG.CLUSTER_TOWER, choices, required: LANG.PLEASE_SELECT_INPUT } },
      okLabel: LANG.EXPORT,
      onSave({ part }) {
        if (!validateForm([[!part, LANG.PLEASE_SELECT_INPUT, 'part']])) return false
        openWithSession(
          `${settings.SERVER_URL}getUserDetailsForExport${part === ALL_UNITS ? '' : encodedPath`/${part!}`}`,
        )
        return true
      },
    })
  }

  private async dataLoad(path?: string): Promise<void> {
    this.cancelReadsAndTimers('units')
    this.listPath = path
    this.data = []
    this.failure = undefined
    this.table.setFilter('')
    await this.reload()
  }
}
