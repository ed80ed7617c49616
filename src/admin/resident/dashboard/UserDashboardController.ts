/*
 * Combines a unit's summary, notices, meter and account statement on one screen. The statement has
 * two sources: records that an embedding page provides, or rows loaded from the service when the
 * statement is opened. `unitStatement.lastRequest` tells which source is in use, and both the
 * entries and the balance depend on it. The summary also supplies the outstanding amount for the
 * payment options.
 */
import { getBalance as getClosingBalance, type HouseRow } from '@/admin/accounting/statements/HouseStatementController'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { ActiveNotices } from '@/admin/dashboards/unit-overview/base/ActiveNotices'
import { CommonDashboardController } from '@/admin/dashboards/unit-overview/base/CommonDashboardController'
import { parseAmount, formatMoney } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { Constant } from '@/common/society/records'
import { showMessageOnly } from '@/common/ui/dialogs/details'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import {
  allDetail,
  getBalance as getProvidedBalance,
  houseStatement,
  type StatementEntry,
  type ProvidedRecords,
} from './providedRecords'
import { OwnMeterController } from './OwnMeterController'

export class UserDashboardController extends AdminScreen {
  readonly base = this.addController(new CommonDashboardController())
  readonly notices = this.addController(new ActiveNotices())
  readonly meter = this.addController(new OwnMeterController())
  readonly unitStatement = this.addController(
    new LoadedList<HouseRow>(() =>
      DataService.getRequest(encodedPath`houseStatement/${this.loggedinUser.flat_no ?? ''}`),
    ),
  )

  get isResident(): boolean {
    return this.loggedinUser.role === 'resident'
  }

  /**
   * Both conditions are needed: other roles may have the right to read meters, but have no own
   * meter here.
   */
  get hasMeter(): boolean {
    return this.isResident && this.hasPermission('MTR', 'R')
  }

  get providedRecords(): ProvidedRecords {
    return this.shell.vesqaDB ?? {}
  }

  get dashBCP() {
    return allDetail(this.providedRecords)
  }

  get detail(): StatementEntry[] {
    // Once a load was requested, its rows count, even while there are none yet.
    const { lastRequest, rows } = this.unitStatement
    return lastRequest
      ? rows.map((row) => ({ ...row, descr: row.description ?? '' }))
      : houseStatement(this.providedRecords)
  }

  /** The balance of all entries if the statement was loaded. Otherwise, only the first bill minus its payment. */
  get balance(): string {
    // Must test the same condition as `detail`, because each function expects the entries of its
    // own source.
    return (this.unitStatement.lastRequest ? getClosingBalance : getProvidedBalance)(this.detail)
  }

  override start(): void {
    const { id, flat_no } = this.loggedinUser
    // The summary is requested only for residents, so other roles open the dashboard without it.
    if (this.isResident) void this.base.unitSummary({ id, flat_no })
    if (this.hasMeter) this.meter.start()
  }

  async openStatement(): Promise<void> {
    // Provided records make the request unnecessary. An empty `houseDetail` array also counts as
    // provided.
    if (!this.providedRecords.houseDetail) await this.unitStatement.load()
  }

  /** Shows how the person can pay the society, and the outstanding amount. */
  async getBankAccounts(): Promise<void> {
    const reply = await this.getAcceptedReply('options', DataService.getRequest('constantBySociety/paymentoption'), {
      isAccepted: containsList,
    })
    // Without an accepted list, no dialog opens, so a failure isn't mistaken for a society without
    // payment options.
    if (!reply) return
    const options = parseListReply<Constant>(reply).rows.map(({ name }) => name)
    const outstandingAmount = parseAmount(this.base.summary.userSummary?.bal_amt)
    // The amount comes first and only if something is owed. A balance of 0 or an advance such as
    // -30 adds no line.
    const lines = [...(outstandingAmount > 0 ? [`${LANG.AMOUNT}: ${formatMoney(outstandingAmount)}`] : []), ...options]
    // Without options, the amount still appears, followed by the note that there are no records.
    void showMessageOnly(LANG.WAYS_TO_PAY, options.length ? lines : [...lines, LANG.NO_RECORDS_FOUND])
  }
}
