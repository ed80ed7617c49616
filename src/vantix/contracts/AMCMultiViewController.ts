import { watch } from 'vue'
import { LANG } from '@/common/language/texts'
import { getRights } from '@/common/rights/hasRight'
import { getSignedInUser } from '@/common/session/session'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { AMCService } from '../api/AMCService'
import { openImport } from '../frame/adminPages'
import { AMCSTATUS } from '../records/constants'
import type { Contract, ContractRow } from '../records/contract'
import { RenewableList, type StatusSearch } from '../renewables/RenewableList'

const UNLIMITED_PERIOD = { from: '0000-00-00' }

export class AMCMultiViewController extends RenewableList<ContractRow, Contract> {
  readonly rights = getRights(getSignedInUser().permissions, 'PPM_AMC')
  view: 'list' | 'calendar' = 'list'
  /** Increases with each contract that is added here, so that the calendar is loaded again. */
  addedCount = 0

  constructor() {
    super(AMCSTATUS, 'OPEN')
  }

  override start(): void {
    super.start()
    this.onEnd(watch(() => this.view, this.close))
  }

  getRecord({ amc }: ContractRow): Contract {
    return amc
  }

  /** The status that is marked as selected. Undefined during a search, because a search covers all statuses. */
  get shownStatus(): string | undefined {
    return this.searchText ? undefined : this.status
  }

  /**
   * The search text for the service, with only letters, digits and spaces. The text in the input is not changed,
   * because the keyboard of a phone would insert the removed characters again.
   */
  protected override get searchText(): string {
    return this.text.replace(/[^\p{L}\p{M}\p{N}\s]/gu, '').trim()
  }

  override setStatus(status: string): Promise<void> {
    this.text = ''
    return super.setStatus(status)
  }

  async add(): Promise<void> {
    if (!(await openDialog(() => import('./AddAmc.vue'), {}))) return
    this.addedCount++
    await Promise.all([this.search(), this.loadCounts()])
  }

  async openAmcImport(): Promise<void> {
    await openImport(LANG.IMPORT_AMC, 'Amc Import')
  }

  protected requestPage({ status, str }: StatusSearch, page_no: number) {
    return str
      ? AMCService.filterAmcOnStr({ str, page_no })
      : AMCService.getAmcByFilter({ status, ...UNLIMITED_PERIOD, page_no })
  }

  protected requestCounts() {
    return AMCService.getAmcStatCount(UNLIMITED_PERIOD)
  }
}
