import { formatMoney } from '@/common/format/money'
import { getBooks } from '../books/sampleBooks'
import { findUnit } from '../books/plans'
import { escapeHtml, htmlPage, htmlReply } from '../core/html'
import { refusal, success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'

/** If a form is posted to a new window, it sends the list as `user_ids[0]`, `user_ids[1]` and so on. */
const getUserIds = (body: AnyRecord): unknown[] =>
  body.user_ids ?? Object.keys(body).flatMap((name) => (name.startsWith('user_ids[') ? [body[name]] : []))

const createReminderLetters = (site: Site, body: AnyRecord) =>
  getUserIds(body)
    .flatMap((id) => findUnit(site, id) ?? [])
    .map((unit) => {
      const due = formatMoney(getBooks(site).getOutstanding(unit, Number(body.bill_type)))
      return `<h3>Payment reminder</h3><p>Dear ${escapeHtml(unit.name)}, ₹${due} is due for ${unit.flat_no}. Please pay it soon.</p>`
    })
    .join('<hr>')

const createPreviewPage = (markup: string) => htmlReply(htmlPage('Preview', markup))

const createSentReply = (body: AnyRecord) => success(undefined, `Reminders sent: ${getUserIds(body).length}.`)

const sendReminder: Handler = ({ body }, site) =>
  body.preview ? success(createReminderLetters(site, body)) : createSentReply(body)

const sendBillMessage: Handler = ({ body }) => {
  if (Number(body.preview))
    return createPreviewPage(`<p>Dear resident, your bill for ${escapeHtml(body.billing_month)} is ready.</p>`)
  if (body.user_id || body.force_tower) return success(undefined, 'The messages are being sent.')
  return { ...refusal(`This writes to every unit of ${body.tower ?? body.cluster}. Go on?`), status: 'warning' }
}

export const billMessageRoutes: Routes = {
  'POST main/paymentduemessage': ({ body }, site) =>
    Number(body.preview) ? createPreviewPage(createReminderLetters(site, body)) : createSentReply(body),
  'POST main/paymentdueemail': sendReminder,
  'POST main/paymentduesms': sendReminder,
  'POST main/sendbillmessage': sendBillMessage,
}
