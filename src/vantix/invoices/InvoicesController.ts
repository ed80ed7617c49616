import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { containsText } from '@/common/ui/lists/containsText'
import { InvoiceService } from '../api/InvoiceService'
import type { InvoiceWithLinks } from '../records/procurement'

export interface InvoiceOwner {
  poUuid?: string
  vendorUuid?: string
}

function requestInvoices({ poUuid, vendorUuid }: InvoiceOwner) {
  if (poUuid) return InvoiceService.getPOInvoices({ po_uuid: poUuid })
  if (vendorUuid) return InvoiceService.getVendorInvoices({ vendor_uuid: vendorUuid })
  return InvoiceService.getAllInvoices({ per_page: 20, page_no: 1 })
}

export class InvoicesController extends Controller {
  readonly list = this.addController(
    new LoadedRecord(() => requestInvoices(this.owner), getRowsIfList<InvoiceWithLinks>),
  )
  search = ''

  constructor(private readonly owner: InvoiceOwner) {
    super()
  }

  override start(): void {
    void this.list.load()
  }

  get rows(): InvoiceWithLinks[] {
    return this.list.value?.filter((row) => containsText(row, this.search)) ?? []
  }

  async open(row?: InvoiceWithLinks): Promise<void> {
    const props = { ...this.owner, uuid: row?.invoice.uuid, onSaved: this.list.load }
    await openDialog(() => import('./InvoiceDialog.vue'), props, { size: 'lg', ignoresOutsideClick: true })
  }
}
