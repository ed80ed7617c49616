/*
 * Loads the credit and debit rows of one account or group for a period and totals each side. The
 * `type` in the form picks the field that holds the id, the endpoint and the name of the id
 * parameter. The reply is then parsed into two lists with their totals, and a refresh of the
 * section reloads the report.
 */
import { markRaw } from 'vue'
import { parseJsonList } from '@/common/format/parseJson'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { LedgerService } from '../LedgerService'
import { createDateOrderCheck, toPeriodQuery, type Period } from '../period'
import { PeriodReport } from '../PeriodReport'
import { Section } from '../Section'
import { getTotal } from '../vouchers/voucher'
import type { StatementRow, SubjectType } from './statement'

export interface ReportSearch extends Period {
  type: SubjectType
  /** The account and the group are separate fields, because an account and a group may have the same id. */
  account?: number
  group?: number
}

type ReportData = { credits?: StatementRow[] | null; debits?: StatementRow[] | null }

function parseReportWithTotals({ data }: ApiReply<ReportData>) {
  // Without an object in `data` there is no report at all, which differs from a report with two
  // empty lists.
  if (!data || typeof data !== 'object') return undefined
  const [credits, debits] = [parseJsonList(data.credits), parseJsonList(data.debits)]
  return markRaw({ credits, debits, total_credits: getTotal(credits), total_debits: getTotal(debits) })
}

/** The debits and the credits of an account or a group, each with its total. */
export class AccountReportController extends Section {
  readonly report = this.addController(
    new PeriodReport({ type: 'account', ...this.ledger.currentMonth } as ReportSearch, {
      createChecks: (search) => [
        createDateOrderCheck(search),
        [!search[search.type], LANG.SELECT_ACCOUNT_OR_GROUP, search.type],
      ],
      // With type "group" and group 8, this asks `getgroupreport` for `group_id: 8`, even if an
      // account is still filled in.
      request: (search) =>
        LedgerService.get<ReportData>(search.type === 'account' ? 'getaccountreport' : 'getgroupreport', {
          [`${search.type}_id`]: search[search.type],
          ...toPeriodQuery(search),
        }),
      getValue: parseReportWithTotals,
    }),
  )

  override refresh(): void {
    void this.report.reload()
  }
}
