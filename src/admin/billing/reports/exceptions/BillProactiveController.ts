import type { Cycle } from '@/admin/books/cycle'
import { getCurrYM, getDaysOfMonth } from '@/common/format/billingMonths'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { hasNoError, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { globalCons } from '@/common/society/globalCons'
import type { UserEntry } from '@/common/society/records'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { getYearMonthDigits } from '../selection'

/** The data that a bill run needs for each unit. The keys are the service's codes. */
export const typeofReport = { PT: LANG.PAYMENT, RD: LANG.READINGS, SZ: LANG.FLAT_SIZE, BD: LANG.BILL_START_DATE }

export type CheckedItem = keyof typeof typeofReport

export const CHECKED_ITEMS = Object.keys(typeofReport) as CheckedItem[]

type MissingItems = Partial<Record<CheckedItem, unknown>>

export type CheckedUnit = UserEntry & { missingItems: MissingItems }

export interface BillRunCheckForm {
  unitLike: string
  /** "YYYY-MM" */
  billing_month: string
  types: CheckedItem[]
}

function createBillRunCheckQuery({ billing_month, types }: BillRunCheckForm) {
  if (!billing_month) return undefined
  return {
    fromDate: `${billing_month}-01`,
    toDate: `${billing_month}-${getDaysOfMonth(getYearMonthDigits({ billing_month }))}`,
    option: CHECKED_ITEMS.filter((item) => types.includes(item)).join('#') || undefined,
  }
}

async function requestUnitsWithMissingItems(check: BillRunCheckForm): Promise<ApiReply | CheckedUnit[]> {
  const path = encodedPath`${getSignedInUser().societyId}/${check.unitLike}/getproactiveerrorunits`
  const reply = await ignoreFailure(
    DataService.getRequest<ApiReply<Record<string, MissingItems | null>>>(path, createBillRunCheckQuery(check)),
  )
  if (!reply) return { status: 'error', message: LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN }
  if (!hasNoError(reply) || !reply.data || typeof reply.data !== 'object') return reply
  const units = globalCons.users ?? []
  return Object.entries(reply.data).flatMap(([flatNo, missingItems]) =>
    units
      .filter(({ flat_no }) => String(flat_no) === flatNo)
      .map((unit) => ({ ...unit, missingItems: missingItems ?? {} })),
  )
}

const requestCycles = (month: string) => DataService.getRequest(encodedPath`getBillingCycle/${month}`)

/** The checks before a bill run: which units lack data that the run needs, and which billing cycles the month has. */
export class BillProactiveController extends Controller {
  selectedItem: BillRunCheckForm = { unitLike: '', billing_month: getCurrYM(), types: [...CHECKED_ITEMS] }
  readonly units = this.addController(new LoadedList<CheckedUnit, BillRunCheckForm>(requestUnitsWithMissingItems))
  readonly activeCycles = this.addController(new LoadedList<Cycle, string>(requestCycles))
  /** Only the first search requires a ticked checkbox. If none is ticked later, the service decides what to check. */
  private hasEverChosenItem = false

  override start(): void {
    void this.isBillCycleActivated()
  }

  async getProactiveReport(): Promise<void> {
    const { unitLike, types } = this.selectedItem
    this.hasEverChosenItem ||= types.length > 0
    const isValid = validateForm([
      [!unitLike, LANG.PLEASE_ENTER_VALID_INPUT, 'unitLike'],
      [!this.hasEverChosenItem, LANG.SELECT_ITEM_FROM_CHECKBOX, 'types'],
      // A browser treats ".." as a step up in the URL's path, even if it is encoded.
      [unitLike.length < 2 || unitLike === '..', LANG.PLEASE_ENTER_VALID_INPUT, 'unitLike'],
    ])
    if (isValid) await this.units.load({ ...this.selectedItem, types: [...types] })
  }

  /** Lists the billing cycles of the chosen month. */
  async isBillCycleActivated(): Promise<void> {
    const month = getYearMonthDigits(this.selectedItem)
    if (month) await this.activeCycles.load(month)
    else this.activeCycles.clear()
  }
}
