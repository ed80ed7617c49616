// Payments that wait for an approval.
import { listedPayment, PAYMENT_FILTERS } from '../books/routes'
import { filtered, SHAPES } from '../core/collection'
import type { Handler, Routes } from '../core/route'
import { day } from '../core/sample'
import { parkedOf } from './record'

const parkedPayments: Handler = (call, site) => {
  const rows = parkedOf(site).map(({ unit, payment }, at) => ({
    ...{ id: at + 1, type: 'PAYMENT' as const, mode: 'CHEQUE', transaction_date_time: day(), status: 'WAITING' },
    ...{ user_id: unit.id, flat_no: unit.flat_no, ...payment },
  }))
  return SHAPES.envelope(filtered(rows, PAYMENT_FILTERS, call, site).map(listedPayment), call)
}

export const parkedRoutes: Routes = {
  'GET payment/v1/society/:society/getparkedpayments': parkedPayments,
}
