// Data for the home's widgets about bills and payments.
import { sumAmounts } from '@/common/format/money'
import { getEntryDate, countsAsPayment } from '../books/Books'
import { toAmountText } from '../books/calculateBill'
import { getDuesChange } from '../books/figures'
import { getBooks } from '../books/sampleBooks'
import { success, type Routes } from '../core/route'

export const billingFigureRoutes: Routes = {
  'GET main/billpaymentanalytics': ({ query }, site) => {
    const { bills, payments } = getBooks(site)
    const entries = [...bills, ...payments].filter(
      (entry) => getEntryDate(entry) >= (query.from || '') && getEntryDate(entry) <= (query.to || '9999'),
    )
    const plans = site.society.billTypes.filter(({ id }) => ['all', String(id)].includes(query.Bill_type))
    return success(
      plans.map(({ id, name }) => {
        const planEntries = entries.filter(({ bill_type }) => bill_type === id)
        return {
          bill_type_name: name,
          bill_total: toAmountText(
            sumAmounts(planEntries.filter((entry) => !countsAsPayment(entry)).map(getDuesChange)),
          ),
          total_payment: toAmountText(-sumAmounts(planEntries.filter(countsAsPayment).map(getDuesChange))),
        }
      }),
    )
  },
}
