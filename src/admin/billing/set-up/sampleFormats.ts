import { request } from '@/common/http/request'
import { LANG } from '@/common/language/texts'

export interface SampleFormat {
  id: string
  /** The template that is created from this sample gets the same name. */
  title: string
  path: string
}

export const SAMPLE_FORMATS: SampleFormat[] = [
  LANG.COMMON_AREA_MAINTENANCE_BILL,
  `${LANG.DEMO_SOCIETY_TAX_INOVICE}memorail`,
  LANG.DEMO_GROUP_ELECTRICITY_BILL,
  LANG.ACCOUNTANT_STATEMENT,
  LANG.ELECTRICITY_INVOICE,
].map((title, at) => ({ id: String(at + 1), title, path: `common/demo-bill-formate/bill-formate-${at + 1}.html` }))

export const loadSample = ({ path }: SampleFormat) => request<unknown>('GET', path, { replyFormat: 'text' })

/** Placeholder data for showing a format before there are any bills. */
export const SAMPLE_BILL = {
  bill_no: 'xxxx',
  display_unit_no: 'xxxx',
  bill_data: { user: { location: 'xxxx', name: 'xxxx', address: 'xxxx', gstin_no: 'ABCDxxxxxxxxxx' } },
  isFirstBill: true,
  maint_start_date: 'xxxxx',
  bill_start_date: '2000-05-01',
  bill_end_date: '2000-05-31',
  bill_date: '2000-05-12',
  bill_due_date: '2000-05-12',
  size_sf: 'xxxx',
  cur_amt: 0,
  cur_tax: 0,
}
