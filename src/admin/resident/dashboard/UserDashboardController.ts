import { getBalance as closingBalance, type HouseRow } from '@/admin/accounting/statements/HouseStatementController'
import { Screen } from '@/admin/shell/Screen'
import { ActiveNotices } from '@/admin/dashboards/unit-overview/base/ActiveNotices'
import { CommonDashboardController } from '@/admin/dashboards/unit-overview/base/CommonDashboardController'
import { amount, money } from '@/common/format/money'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isList, rowsOf } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { Constant } from '@/common/society/records'
import { showMessageOnly } from '@/common/ui/dialogs/details'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { allDetail, getBalance, houseStatement, type Entry, type KeptRecords } from './keptRecords'
import { OwnMeterController } from './OwnMeterController'

/** What a resident sees of the administration's home. */
export class UserDashboardController extends Screen {
  readonly base = this.has(new CommonDashboardController())
  readonly notices = this.has(new ActiveNotices())
  readonly meter = this.has(new OwnMeterController())
  readonly unitStatement = this.has(
    new LoadedList<HouseRow>(() => DataService.getRequest(at`houseStatement/${this.loggedinUser.flat_no ?? ''}`)),
  )

  get isResident(): boolean {
    return this.loggedinUser.role === 'resident'
  }

  get hasMeter(): boolean {
    return this.isResident && this.hasPermission('MTR', 'R')
  }

  get kept(): KeptRecords {
    return this.shell.vesqaDB ?? {}
  }

  get dashBCP() {
    return allDetail(this.kept)
  }

  /** The kept statement, until the service is asked for it. */
  get detail(): Entry[] {
    const { asked, rows } = this.unitStatement
    return asked ? rows.map((row) => ({ ...row, descr: row.description ?? '' })) : houseStatement(this.kept)
  }

  /** The service's statement is the whole account, so its balance is that of all its lines. */
  get balance(): string {
    return (this.unitStatement.asked ? closingBalance : getBalance)(this.detail)
  }

  override start(): void {
    const { id, flat_no } = this.loggedinUser
    if (this.isResident) void this.base.unitSummary({ id, flat_no })
    if (this.hasMeter) this.meter.start()
  }

  async openStatement(): Promise<void> {
    if (!this.kept.houseDetail) await this.unitStatement.load()
  }

  /** The ways in which the society takes payments. */
  async getBankAccounts(): Promise<void> {
    const reply = await this.read('options', DataService.getRequest('constantBySociety/paymentoption'), {
      accepted: isList,
    })
    if (!reply) return
    const options = rowsOf<Constant>(reply).rows.map(({ name }) => name)
    const due = amount(this.base.summary.userSummary?.bal_amt)
    const lines = [...(due > 0 ? [`${LANG.AMOUNT}: ${money(due)}`] : []), ...options]
    void showMessageOnly(LANG.WAYS_TO_PAY, options.length ? lines : [...lines, LANG.NO_RECORDS_FOUND])
  }
}
