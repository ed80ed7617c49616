import { formatMoney } from '@/common/format/money'
import { booksOf } from '../books/history'
import { findUnit } from '../books/plans'
import { escapeHtml, htmlPage, htmlReply } from '../core/html'
import { refusal, success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'

/** A form that is posted into a window numbers the entries of its lists. */
const usersIn = (body: AnyRecord): unknown[] =>
  body.user_ids ?? Object.keys(body).flatMap((name) => (name.startsWith('user_ids[') ? [body[name]] : []))

const letters = (site: Site, body: AnyRecord) =>
  usersIn(body)
    .flatMap((id) => findUnit(site, id) ?? [])
    .map((unit) => {
      const due = formatMoney(booksOf(site).outstanding(unit, Number(body.bill_type)))
      return `<h3>Payment reminder</h3><p>Dear ${escapeHtml(unit.name)}, ₹${due} is due for ${unit.flat_no}. Please pay it soon.</p>`
    })
    .join('<hr>')

const page = (markup: string) => htmlReply(htmlPage('Preview', markup))

const sent = (body: AnyRecord) => success(undefined, `Reminders sent: ${usersIn(body).length}.`)

const reminder: Handler = ({ body }, site) => (body.preview ? success(letters(site, body)) : sent(body))

const billMessage: Handler = ({ body }) => {
  if (Number(body.preview)) return page(`<p>Dear resident, your bill for ${escapeHtml(body.billing_month)} is ready.</p>`)
  if (body.user_id || body.force_tower) return success(undefined, 'The messages are being sent.')
  return { ...refusal(`This writes to every unit of ${body.tower ?? body.cluster}. Go on?`), status: 'warning' }
}

export const billMessageRoutes: Routes = {
  'POST main/paymentduemessage': ({ body }, site) => (Number(body.preview) ? page(letters(site, body)) : sent(body)),
  'POST main/paymentdueemail': reminder,
  'POST main/paymentduesms': reminder,
  'POST main/sendbillmessage': billMessage,
}
