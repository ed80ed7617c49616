import { requestStatementPage, type StatementLine, type StatementSearch } from '@/admin/books/statement'
import { DataService } from '@/common/http/DataService'
import { isSuccess, UserFacingError, parseListReply, meansNoData, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getRowsIfList } from '@/common/screen/LoadedRecord'
import { parseJsonFields } from '@/common/society/jsonFields'
import type { Plan } from '@/common/society/plan'
import type { UserEntry } from '@/common/society/records'
import { Pages } from '@/common/ui/lists/Pages'
import { createPlanLedger } from './ledgerRows'

export const PAGE_SIZE = 100

export type LedgerSearch = StatementSearch & { unit: Pick<UserEntry, 'id' | 'flat_no'> }

type PlanStatement = { bill_type: Plan; hs?: unknown }

/** Loads the complete ledgers of all the unit's plans. If the service refuses, its reply is returned unchanged. */
export async function getAllLedger(search: LedgerSearch): Promise<unknown> {
  const { unit, from, to } = search
  const query = { flat_no: unit.flat_no, per_page: PAGE_SIZE, ...(from && to && { from_date: from, to_date: to }) }
  const reply = await DataService.getRequest<ApiReply<PlanStatement[]>>('billing/houseStatements', query)
  if (meansNoData(reply)) return loadLedgerWithoutPlan(search)
  if (!isSuccess(reply)) return reply
  const ledgers = getRowsIfList<PlanStatement>(reply.data)
  if (!ledgers) throw new UserFacingError(reply.message)

  return Promise.all(
    ledgers.map(async ({ bill_type, hs }) => {
      const { rows, count = 0 } = parseListReply<object>(hs)
      const isTruncated = rows.length >= PAGE_SIZE || rows.length < count
      const lines = isTruncated ? await loadWholeStatement({ ...search, plan: bill_type.id }) : rows
      return parseLedger(bill_type, lines)
    }),
  )
}

const parseLedger = (plan: Pick<Plan, 'id' | 'name'>, lines: object[]) =>
  createPlanLedger(
    plan,
    lines.map((line) => parseJsonFields<StatementLine>(line, ['data'])),
  )

/** Loads the ledger of a unit that has no plan. On a site without plans, this applies to every unit. */
async function loadLedgerWithoutPlan(search: LedgerSearch) {
  const lines = await loadWholeStatement(search)
  return lines.length ? [parseLedger({ id: 0, name: LANG.LEDGER }, lines)] : []
}

/** Loads all pages of a statement. The request in `getAllLedger` returns only the first page for each plan. */
async function loadWholeStatement(search: StatementSearch): Promise<object[]> {
  const requestPage = (search: StatementSearch, number: number) => requestStatementPage(search, number, PAGE_SIZE)
  const pages = new Pages<object, StatementSearch>(requestPage, { size: PAGE_SIZE })
  await pages.search(search)
  if (pages.hasMore) await pages.loadAll()
  if (pages.failed) throw new UserFacingError(pages.reason)
  return pages.rows
}
