import type { Complaint } from '@/common/complaints/complaintRecord'
import { getStatusLabel } from '@/common/complaints/statuses'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import type { Column } from '@/common/ui/lists/Column'
import { createPeriodInputs, type SearchKind } from '@/common/ui/search/searchKinds'
import { createResidentColumns } from './residentColumns'
import { SearchableComplaintsController } from './SearchableComplaintsController'
import { getNatureChoices, createChoiceInputs, getStatusChoices } from './complaintSearches'

export const RESIDENT_STATUSES = ['Open', 'WIP', 'Hold', 'Closed', 'Reopen', 'Cancel']

/** The resident's screen, with their own complaints, a search, and a chart of all complaints of their unit. */
export class ComplaintController extends SearchableComplaintsController {
  view: 'own' | 'search' | 'stats' = 'own'
  /** Which of the resident's own complaints are listed. Without `status`, `nature` is ignored. */
  ownFilter: { status?: string; nature?: number } = {}
  readonly dataStats = this.addController(new LoadedRecord(this.requestUnitHistory, getRowsIfList<Complaint>))

  get options(): SearchKind[] {
    return [
      { kind: 'Status', label: LANG.SEARCH_BY_COMPLAINT_STATUS, inputs: createChoiceInputs(getStatusChoices()) },
      { kind: 'Date', label: LANG.SEARCH_BY_COMPLAINT_DATE, inputs: createPeriodInputs() },
      { kind: 'Type', label: LANG.SEARCH_BY_COMPLAINT_TYPE, inputs: createChoiceInputs(getNatureChoices()) },
    ]
  }

  get columns(): Column<Complaint>[] {
    return createResidentColumns(this.getVisibleStatus)
  }

  override get searchDescription(): string {
    if (this.searchingObj) return super.searchDescription
    const { status } = this.ownFilter
    return [LANG.MY_COMPLAINTS, status && getStatusLabel(status)].filter(Boolean).join(': ')
  }

  async changeView(view: ComplaintController['view']): Promise<void> {
    this.view = view
    if (view === 'own') await this.searchComplaints(this.ownFilter.status, this.ownFilter.nature)
    if (view === 'stats') await this.complaintLoad()
  }

  searchComplaints(status?: string, natureId?: number): Promise<void> {
    this.view = 'own'
    this.ownFilter = { status, nature: natureId }
    const query = status ? { status, complaint_category: natureId, per_page: 20, page_no: 1 } : undefined
    return this.loadComplaintList({ path: 'my/complaints', query })
  }

  async complaintLoad(): Promise<void> {
    await this.dataStats.load()
  }

  private requestUnitHistory() {
    return DataService.getRequest(encodedPath`complaintByFlat/${this.loggedinUser.flat_no ?? ''}/false/false`)
  }

  protected loadInitialList(): Promise<void> {
    return this.searchComplaints('Open')
  }

  protected reloadAfterNewComplaint(_nature: number): Promise<void> {
    return this.searchComplaints('Open')
  }
}
