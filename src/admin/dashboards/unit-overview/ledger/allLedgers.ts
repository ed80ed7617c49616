import { requestStatementPage, type StatementLine, type StatementSearch } from '@/admin/books/statement'
import { DataService } from '@/common/http/DataService'
import { isSuccess, RefusedError, parseListReply, meansNoData, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getRowsIfList } from '@/common/screen/Loaded'
import { parseJsonFields } from '@/common/society/jsonFields'
import type { Plan } from '@/common/society/plan'
import type { UserEntry } from '@/common/society/records'
import { Pages } from '@/common/ui/lists/Pages'
import { planLedger } from './ledgerRows'

export const PAGE_SIZE = 100

export type LedgerSearch = StatementSearch & { unit: Pick<UserEntry, 'id' | 'flat_no'> }

type Sent = { bill_type: Plan; hs?: unknown }

/** The ledgers of all a unit's plans, each of them whole. A refusal is handed on as it came. */
export async function getAllLedger(search: LedgerSearch): Promise<unknown> {
  const { unit, from, to } = search
  const query = { flat_no: unit.flat_no, per_page: PAGE_SIZE, ...(from && to && { from_date: from, to_date: to }) }
  const reply = await DataService.getRequest<ApiReply<Sent[]>>('billing/houseStatements', query)
  if (meansNoData(reply)) return planlessLedger(search)
  if (!isSuccess(reply)) return reply
  const ledgers = getRowsIfList<Sent>(reply.data)
  if (!ledgers) throw new RefusedError(reply.message)

  return Promise.all(
    ledgers.map(async ({ bill_type, hs }) => {
      const { rows, count = 0 } = parseListReply<object>(hs)
      const isCut = rows.length >= PAGE_SIZE || rows.length < count
      const lines = isCut ? await wholeStatement({ ...search, plan: bill_type.id }) : rows
      return ledgerOf(bill_type, lines)
    }),
  )
}

const ledgerOf = (plan: Pick<Plan, 'id' | 'name'>, lines: object[]) =>
  planLedger(
    plan,
    lines.map((line) => parseJsonFields<StatementLine>(line, ['data'])),
  )

/** The account of a unit without a plan, as all are where the site has none. */
async function planlessLedger(search: LedgerSearch) {
  const lines = await wholeStatement(search)
  return lines.length ? [ledgerOf({ id: 0, name: LANG.LEDGER }, lines)] : []
}

/** The call for all plans has no second page, so a longer account is read from its plan's own statement. */
async function wholeStatement(search: StatementSearch): Promise<object[]> {
  const page = (search: StatementSearch, number: number) => requestStatementPage(search, number, PAGE_SIZE)
  const pages = new Pages<object, StatementSearch>(page, { size: PAGE_SIZE })
  await pages.search(search)
  if (pages.hasMore) await pages.loadAll()
  if (pages.failed) throw new RefusedError(pages.reason)
  return pages.rows
}
