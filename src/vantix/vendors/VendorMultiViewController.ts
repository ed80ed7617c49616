import { watch } from 'vue'
import { containsText } from '@/common/ui/lists/containsText'
import { Pages } from '@/common/ui/lists/Pages'
import { VENDORS_PER_PAGE, VendorService } from '../api/VendorService'
import { warningDelete } from '../frame/warningDelete'
import type { Vendor } from '../records/asset'
import { RecordList } from '../viewer/RecordList'
import { openAddVendorDialog } from './openAddVendorDialog'
import { ChosenColumns } from '../viewer/ChosenColumns'
import { VendorRights } from './VendorRights'

/** The service can't search for vendors, so a search loads all of them and filters them here. */
async function requestVendors(text: string, page_no: number, per_page: number) {
  if (!text.trim()) return VendorService.getVendorBySite({ page_no, per_page })
  const reply = await VendorService.getVendorBySite()
  if (!Array.isArray(reply.data)) return reply
  return {
    data: reply.data.filter(({ Name, Email }) => containsText([Name, Email], text)),
    metadata: { total_page: 1 },
  }
}

export class VendorMultiViewController extends RecordList<Vendor, Vendor> {
  readonly pages = this.addController(
    new Pages<Vendor, string>(requestVendors, { size: VENDORS_PER_PAGE, append: true, key: ({ uuid }) => uuid }),
  )
  readonly rights = this.addController(new VendorRights())
  readonly columns = this.addController(new ChosenColumns('vendor_table', () => this.pages.rows))
  searchText = ''

  constructor(public cardView = true) {
    super()
  }

  override start(): void {
    super.start()
    this.rights.start()
    void this.search()
    this.onEnd(
      watch(
        () => this.searchText,
        () => this.runLater('search', 300, this.search),
      ),
    )
  }

  getRecord(vendor: Vendor): Vendor {
    return vendor
  }

  search(): Promise<void> {
    this.cancelReadsAndTimers('search')
    return this.pages.search(this.searchText)
  }

  async addVendor(): Promise<void> {
    if (await openAddVendorDialog()) await this.pages.reload()
  }

  async deleteVendor(vendor: Vendor): Promise<void> {
    if (!(await warningDelete(vendor))) return
    if (await this.sendWrite(`delete ${vendor.uuid}`, () => VendorService.deleteVendor(vendor)))
      this.closeAndRemoveFromList(vendor)
  }
}
