// What the home's widgets ask about bills and payments.
import { sumAmounts } from '@/common/format/money'
import { dateOf, isOfPayments } from '../books/Books'
import { asText } from '../books/draftBill'
import { changeBy } from '../books/figures'
import { booksOf } from '../books/history'
import { success, type Routes } from '../core/route'

export const billingFigureRoutes: Routes = {
  'GET main/billpaymentanalytics': ({ query }, site) => {
    const { bills, payments } = booksOf(site)
    const entries = [...bills, ...payments].filter(
      (entry) => dateOf(entry) >= (query.from || '') && dateOf(entry) <= (query.to || '9999'),
    )
    const plans = site.society.billTypes.filter(({ id }) => ['all', String(id)].includes(query.Bill_type))
    return success(
      plans.map(({ id, name }) => {
        const own = entries.filter(({ bill_type }) => bill_type === id)
        return {
          bill_type_name: name,
          bill_total: asText(sumAmounts(own.filter((entry) => !isOfPayments(entry)).map(changeBy))),
          total_payment: asText(-sumAmounts(own.filter(isOfPayments).map(changeBy))),
        }
      }),
    )
  },
}
