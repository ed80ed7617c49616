import type { Complaint } from '@/common/complaints/complaintRecord'
import { getStatusLabel } from '@/common/complaints/statuses'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import type { Column } from '@/common/ui/lists/Column'
import { createPeriodInputs, type SearchKind } from '@/common/ui/search/searchKinds'
import { createResidentColumns } from './residentColumns'
import { SearchDeskController } from './SearchDeskController'
import { natures, oneOf, statuses } from './searches'

export const RESIDENT_STATUSES = ['Open', 'WIP', 'Hold', 'Closed', 'Reopen', 'Cancel']

/** The resident's screen: their own complaints, a search, and their unit's history. */
export class ComplaintController extends SearchDeskController {
  view: 'own' | 'search' | 'stats' = 'own'
  /** Which of their own complaints are listed. Without a status, all. */
  own: { status?: string; nature?: number } = {}
  readonly dataStats = this.addController(new LoadedRecord(this.getHistory, getRowsIfList<Complaint>))

  get options(): SearchKind[] {
    return [
      { kind: 'Status', label: LANG.SEARCH_BY_COMPLAINT_STATUS, inputs: oneOf(statuses()) },
      { kind: 'Date', label: LANG.SEARCH_BY_COMPLAINT_DATE, inputs: createPeriodInputs() },
      { kind: 'Type', label: LANG.SEARCH_BY_COMPLAINT_TYPE, inputs: oneOf(natures()) },
    ]
  }

  get columns(): Column<Complaint>[] {
    return createResidentColumns(this.getVisibleStatus)
  }

  override get searched(): string {
    if (this.searchingObj) return super.searched
    const { status } = this.own
    return [LANG.MY_COMPLAINTS, status && getStatusLabel(status)].filter(Boolean).join(': ')
  }

  async changeView(view: ComplaintController['view']): Promise<void> {
    this.view = view
    if (view === 'own') await this.searchComplaints(this.own.status, this.own.nature)
    if (view === 'stats') await this.complaintLoad()
  }

  /** With a status, only the first twenty are asked for. */
  searchComplaints(status?: string, nature?: number): Promise<void> {
    this.view = 'own'
    this.own = { status, nature }
    const query = status ? { status, complaint_category: nature, per_page: 20, page_no: 1 } : undefined
    return this.list({ path: 'my/complaints', query })
  }

  async complaintLoad(): Promise<void> {
    await this.dataStats.load()
  }

  private getHistory() {
    return DataService.getRequest(encodedPath`complaintByFlat/${this.loggedinUser.flat_no ?? ''}/false/false`)
  }

  protected openingSearch(): Promise<void> {
    return this.searchComplaints('Open')
  }

  protected afterLogging(_nature: number): Promise<void> {
    return this.searchComplaints('Open')
  }
}
