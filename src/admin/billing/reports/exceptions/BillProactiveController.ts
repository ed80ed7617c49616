import type { Cycle } from '@/admin/books/cycle'
import { getCurrYM, getDaysOfMonth } from '@/common/format/billingMonths'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/quietly'
import { isNoError, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { globalCons } from '@/common/society/globalCons'
import type { UserEntry } from '@/common/society/records'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { monthOf } from '../selection'

/** What a unit may lack, by the service's code. */
export const typeofReport = { PT: LANG.PAYMENT, RD: LANG.READINGS, SZ: LANG.FLAT_SIZE, BD: LANG.BILL_START_DATE }

export type Kind = keyof typeof typeofReport

export const KINDS = Object.keys(typeofReport) as Kind[]

type Lacks = Partial<Record<Kind, unknown>>

export type CheckedUnit = UserEntry & { lacks: Lacks }

export interface PreRunCheck {
  unitLike: string
  /** "YYYY-MM" */
  billing_month: string
  types: Kind[]
}

function queryOf({ billing_month, types }: PreRunCheck) {
  if (!billing_month) return undefined
  return {
    fromDate: `${billing_month}-01`,
    toDate: `${billing_month}-${getDaysOfMonth(monthOf({ billing_month }))}`,
    option: KINDS.filter((kind) => types.includes(kind)).join('#') || undefined,
  }
}

async function checkUnits(check: PreRunCheck): Promise<ApiReply | CheckedUnit[]> {
  const path = encodedPath`${getSignedInUser().societyId}/${check.unitLike}/getproactiveerrorunits`
  const reply = await ignoreFailure(
    DataService.getRequest<ApiReply<Record<string, Lacks | null>>>(path, queryOf(check)),
  )
  if (!reply) return { status: 'error', message: LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN }
  if (!isNoError(reply) || !reply.data || typeof reply.data !== 'object') return reply
  const units = globalCons.users ?? []
  return Object.entries(reply.data).flatMap(([number, lacks]) =>
    units.filter(({ flat_no }) => String(flat_no) === number).map((unit) => ({ ...unit, lacks: lacks ?? {} })),
  )
}

const cyclesOf = (month: string) => DataService.getRequest(encodedPath`getBillingCycle/${month}`)

/** Before a bill run: which units lack something that it needs, and which cycles the month has. */
export class BillProactiveController extends Controller {
  selectedItem: PreRunCheck = { unitLike: '', billing_month: getCurrYM(), types: [...KINDS] }
  readonly units = this.addController(new LoadedList<CheckedUnit, PreRunCheck>(checkUnits))
  readonly active = this.addController(new LoadedList<Cycle, string>(cyclesOf))
  /** Only the first check needs a kind. A later one without any leaves the choice to the service. */
  private hasChosenKind = false

  override start(): void {
    void this.isBillCycleActivated()
  }

  async getProactiveReport(): Promise<void> {
    const { unitLike, types } = this.selectedItem
    this.hasChosenKind ||= types.length > 0
    const isValid = validateForm([
      [!unitLike, LANG.PLEASE_ENTER_VALID_INPUT, 'unitLike'],
      [!this.hasChosenKind, LANG.SELECT_ITEM_FROM_CHECKBOX, 'types'],
      // A browser reads ".." as a step through the path, however it is encoded.
      [unitLike.length < 2 || unitLike === '..', LANG.PLEASE_ENTER_VALID_INPUT, 'unitLike'],
    ])
    if (isValid) await this.units.load({ ...this.selectedItem, types: [...types] })
  }

  async isBillCycleActivated(): Promise<void> {
    const month = monthOf(this.selectedItem)
    if (month) await this.active.load(month)
    else this.active.clear()
  }
}
