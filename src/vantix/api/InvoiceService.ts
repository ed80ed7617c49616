import type { ByUuid, Change } from '@/vantix/records/node'
import type { Invoice, InvoiceBundle, ReleasedPo } from '@/vantix/records/procurement'
import { get, maintenanceService, post, put } from './maintenanceService'

export const InvoiceService = maintenanceService({
  getInvoiceObject: get<InvoiceBundle[], ByUuid>('v3/invoice', 'site_id'),
  createInvoice: post<Invoice, Partial<Invoice>>('v3/invoice', 'site_uuid', 'created_by'),
  updateInvoice: put<Invoice, Change<Invoice>>('v3/invoice', 'site_uuid', 'updated_by'),
  getPOs: get<ReleasedPo[], { 'statuses[]': [string, ...string[]] }>('v3/getpurchasewithstatuses', 'site_id'),
  getVendorInvoices: get<InvoiceBundle[], { vendor_uuid: string }>('v3/vendor/invoices', 'site_id'),
})
