import { Controller } from '@/common/screen/Controller'
import { listIn, Loaded } from '@/common/screen/Loaded'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { matches } from '@/common/ui/lists/matches'
import { InvoiceService } from '../api/InvoiceService'
import type { InvoiceBundle } from '../records/procurement'

/** The invoices of one vendor. */
export class InvoicesController extends Controller {
  readonly list = this.has(
    new Loaded(() => InvoiceService.getVendorInvoices({ vendor_uuid: this.vendorUuid }), listIn<InvoiceBundle>),
  )
  search = ''

  constructor(private readonly vendorUuid: string) {
    super()
  }

  override start(): void {
    void this.list.load()
  }

  get rows(): InvoiceBundle[] {
    return this.list.value?.filter((row) => matches(row, this.search)) ?? []
  }

  /** Without a row, a new invoice. */
  async open(row?: InvoiceBundle): Promise<void> {
    const props = { uuid: row?.invoice.uuid, vendorUuid: this.vendorUuid, onSaved: this.list.load }
    await openDialog(() => import('./InvoiceDialog.vue'), props, { size: 'lg', stay: true })
  }
}
