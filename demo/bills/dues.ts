import type { Due } from '@/admin/billing/bills/dues/dueRecord'
import type { ReminderRule } from '@/admin/billing/bills/reminders/reminderRule'
import { getBillTotal, getCurrentTotal } from '@/admin/books/bill'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { toAmountText } from '../books/calculateBill'
import { getBooks } from '../books/sampleBooks'
import { MAINTENANCE_PLAN, getUnitPlans, getUnits } from '../books/plans'
import { createCrudHandlers } from '../core/crudHandlers'
import { csvReply, refusal, success, type Call, type Handler, type Routes, type Site } from '../core/route'
import { DAY, timestamp, times } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'

/** One row for each plan on which a unit has dues. */
function findDues({ query }: Call, site: Site): Due[] {
  const books = getBooks(site)
  const [amountLimit, until = '9999'] = [parseAmount(query.due_amount), query.till_date]
  const isRequested = (due: number) => due > 0 && (query.less ? due < amountLimit : due >= amountLimit)
  const units = getUnits(site).filter(({ flat_no }) => flat_no.startsWith(query.units ?? ''))
  return units.flatMap((unit) =>
    getUnitPlans(site, unit).flatMap(({ id: plan }) => {
      const due = query.bill_type && plan !== Number(query.bill_type) ? 0 : books.getOutstanding(unit, plan, until)
      const bill =
        isRequested(due) &&
        books.bills.findLast(
          (other) => other.user_id === unit.id && other.bill_type === plan && other.bill_date <= until,
        )
      if (!bill) return []
      return {
        ...{ user_id: unit.id, flat_no: unit.flat_no, name: unit.name, phone_no: unit.phone_no, bill_type: plan },
        ...{ bill_id: bill.id, bill_no: bill.bill_no, bill_due_date: bill.bill_due_date },
        ...{ current_amount: toAmountText(getCurrentTotal(bill)), total_amount: toAmountText(getBillTotal(bill)) },
        ...{
          paid_amount: toAmountText(Math.max(0, sumAmounts([getBillTotal(bill), -due]))),
          due_amount: toAmountText(due),
        },
      }
    }),
  )
}

/** The months for which the auto debit was triggered. The demo site collects no money. */
const debitedMonths = perSite(() => new Set<string>())

const triggerAutoDebit: Handler = ({ body }, site) => {
  debitedMonths(site).add(body.billing_month)
  return success(undefined, 'The auto debit has been triggered.')
}

const reminderRuleHandlers = createCrudHandlers<ReminderRule>(
  perSite((): ReminderRule[] => [
    {
      id: 1,
      name: 'Friendly reminder',
      bill_type: null,
      days: '-3',
      time: '09:00',
      threshold_amount: '1.00',
      status: '1',
    },
    {
      id: 2,
      name: 'Overdue notice',
      bill_type: MAINTENANCE_PLAN,
      days: 7,
      time: '18:00',
      threshold_amount: 500,
      status: 0,
    },
  ]),
  { name: 'reminder', filters: { bill_type: 'bill_type' } },
)

const createReminderLogs = () =>
  times(4, (n) => ({
    created_at: timestamp(-(14 + 30 * n) * DAY),
    data: JSON.stringify({ units: 61 - 7 * n, emails_sent: 58 - 7 * n, failed: 3 }),
  }))

export const dueRoutes: Routes = {
  'GET main/paymentdue': findDues,
  'GET main/paymentdueexport': (call, site) =>
    csvReply(
      findDues(call, site).map(({ flat_no, name, due_amount }) => ({ Unit: flat_no, Name: name, Due: due_amount })),
    ),
  'POST main/checkAutoDebitAction/:society': ({ body }, site) =>
    debitedMonths(site).has(body.billing_month) ? success() : refusal('The auto debit has not been triggered.'),
  'POST main/autoDebitAction/:society': triggerAutoDebit,

  'GET main/allautoduereminders/:society': reminderRuleHandlers.list(),
  'POST main/autoduereminer/:society': reminderRuleHandlers.add,
  'PUT main/autoduereminer/:society': reminderRuleHandlers.update,
  'GET main/autoreminderlogs/:society': ({ query }) => success(query.id === '1' ? createReminderLogs() : []),
}
