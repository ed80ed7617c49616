import type { WithUuid, Change, Paging } from '@/vantix/records/node'
import type { Invoice, InvoiceWithLinks, ReleasedPo } from '@/vantix/records/procurement'
import { get, createMaintenanceService, post, put } from './createService'

export const InvoiceService = createMaintenanceService({
  getInvoiceObject: get<InvoiceWithLinks[], WithUuid>('v3/invoice', 'site_id'),
  createInvoice: post<Invoice, Partial<Invoice>>('v3/invoice', 'site_uuid', 'created_by'),
  updateInvoice: put<Invoice, Change<Invoice>>('v3/invoice', 'site_uuid', 'updated_by'),
  getPOs: get<ReleasedPo[], { 'statuses[]': [string, ...string[]] }>('v3/getpurchasewithstatuses', 'site_id'),
  getAllInvoices: get<InvoiceWithLinks[], Paging>('v3/invoices', 'site_id'),
  getPOInvoices: get<InvoiceWithLinks[], { po_uuid: string }>('v3/purchase/invoices', 'site_id'),
  getVendorInvoices: get<InvoiceWithLinks[], { vendor_uuid: string }>('v3/vendor/invoices', 'site_id'),
})
