import type { PaymentTemplateLink, PlanTemplateLink } from '@/admin/services/TemplateService'
import type { StoredTemplate } from '@/common/templates/template'
import { LAKEVIEW } from '../accounts/people'
import { readSampleFormat } from '../bills/formats'
import { perSite } from '../core/perSite'

const TABLE_STYLE =
  '<style>h2 { margin: 0 0 8px } table { width: 100% } th, td { padding: 6px; border: 1px solid #999; text-align: left }</style>'

const createTableTemplate = (heading: string, rows: Record<string, string>) =>
  `${TABLE_STYLE} <div id="formate_maker_id">${heading}<table><tbody>${Object.entries(rows)
    .map(([label, value]) => `<tr><th>${label}</th><td>{{${value}}}</td></tr>`)
    .join('')}</tbody></table></div>`

const createReceiptTemplate = (title: string) =>
  createTableTemplate(`<h2>${title}</h2>`, {
    Unit: 'payment.flat_no',
    Mode: 'payment.mode',
    Amount: 'payment.amount | number:2',
  })

const JOB_CARD = createTableTemplate('<h2>{{societyDetail.name}}</h2><p>{{societyDetail.Address}}</p>', {
  'Job Card No': 'jobCard.doc_id',
  'Complaint No': 'jobCard.com_no',
  Unit: 'complaint.display_unit_no',
  Nature: 'complaint.complaint_type',
  Description: 'complaint.description',
  'Logged By': 'complaint.created_by',
  Staff: 'jobCard.staff_name',
  Start: 'jobCard.start_time',
  End: 'jobCard.end_time',
  'Action Taken': 'jobCard.action_taken',
  'Labour Hours': 'jobCard.labour_hour',
  Total: 'jobCard.total_amount | number:2',
})

const createLetterTemplate = (text: string) => `<p>Dear {{bill.name}},</p><p>${text}</p><p>The estate office</p>`

type TemplateSample = [name: string, type: string, subject: string | null, body: string | null]

const REFERRAL_TERMS = '<h2>What you get</h2><p>Your society gets one month free for each community that signs up.</p>'
const REFERRAL_PROCESS = '<h2>How it works</h2><ol><li>You name a contact.</li><li>We call within two days.</li></ol>'

const LAKEVIEW_TEMPLATES: TemplateSample[] = [
  ['Maintenance bill', 'View', 'Maintenance bill', readSampleFormat(1)],
  ['Bill by e-mail', 'Email', 'Your bill is ready', createLetterTemplate('Your bill {{bill.bill_no}} is attached.')],
  ['Bill by SMS', 'SMS', null, 'Your bill {{bill.bill_no}} is due on {{bill.bill_due_date}}.'],
  ['Gentle reminder', 'SMS', null, 'A reminder that your bill {{bill.bill_no}} is due.'],
  ['Last reminder', 'SMS', null, 'Your bill {{bill.bill_no}} is overdue. Please pay today.'],
  [
    'Reminder by e-mail',
    'Email',
    'Your bill is due',
    createLetterTemplate('Your bill is due on {{bill.bill_due_date}}.'),
  ],
  ['Office receipt', 'PAYMENT_RECEIPT_FORMAT', 'Receipt', createReceiptTemplate('Receipt')],
  ['Counter receipt', 'PAYMENT_RECEIPT_FORMAT', 'Receipt', createReceiptTemplate('Counter Receipt')],
  ['Debit and credit note', 'DEBIT_CREDIT', 'Note', createReceiptTemplate('Debit / Credit Note')],
  ['Report letterhead', 'PAYMENT_REPORT_HEADER', null, '<h2>Estate Office</h2><p>Payments received</p>'],
  ['Festival greeting', 'Email', null, null],
  ['Electricity bill', 'View', 'Electricity bill', readSampleFormat(3)],
  ['Referral terms', 'REFERRAL_COMMERCIAL_FORMAT', null, REFERRAL_TERMS],
]

const SHARED_TEMPLATES: TemplateSample[] = [
  ['Standard bill', 'View', 'Bill', readSampleFormat(2)],
  ['Standard bill SMS', 'SMS', null, 'Your bill {{bill.bill_no}} has been raised.'],
  ['Standard receipt', 'PAYMENT_RECEIPT_FORMAT', 'Receipt', createReceiptTemplate('Payment Receipt')],
  ['Standard job card', 'COMPLAINT_JOBCARD_FORMAT', 'Job card', JOB_CARD],
  ['Referral process', 'REFERRAL_PROCESS_FORMAT', null, REFERRAL_PROCESS],
]

const createTemplates = (samples: TemplateSample[], firstId: number, customer_id: number): StoredTemplate[] =>
  samples.map(([name, type, subject, body], at) => {
    return {
      id: firstId + at,
      name,
      type,
      subject,
      body,
      customer_id,
      is_default: Number(!customer_id),
      is_selected: 0,
    }
  })

export const getTemplates = perSite(() => [
  ...createTemplates(LAKEVIEW_TEMPLATES, 1, LAKEVIEW),
  ...createTemplates(SHARED_TEMPLATES, 101, 0),
])

export const getPlanTemplateLinks = perSite((): (PlanTemplateLink & { id: number })[] => [
  { id: 1, name: 'Maintenance', action: 'BILL_FORMAT', sub_action: '1', template_id: '1', is_working: 1 },
  { id: 2, name: 'Maintenance', action: 'BILL_EMAIL', sub_action: '1', template_id: '2', is_working: 0 },
  { id: 3, name: 'Maintenance', action: 'BILL_SMS', sub_action: '1', template_id: '3', is_working: 0 },
  { id: 4, name: 'Electricity', action: 'BILL_FORMAT', sub_action: '2', template_id: '12', is_working: 1 },
])

export const getPaymentTemplateLinks = perSite((): PaymentTemplateLink[] => [
  { action: '1', sub_action: 'PAYMENT', template_id: 7 },
  { action: '1', sub_action: 'DEBIT_CREDIT', template_id: 9 },
  { action: '1', sub_action: 'PAYMENT_REPORT_HEADER', template_id: 10 },
])
