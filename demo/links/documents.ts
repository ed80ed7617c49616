// What the viewer at admin/report.html reads. It has no session: the link's key stands in for one.
import { CYCLE_JSON_FIELDS } from '@/admin/books/cycle'
import { societyDetails } from '../access/profile'
import type { User } from '../accounts/people'
import { chargesOf, listedCharge } from '../books/charges'
import { cyclesOf } from '../books/cycles'
import { booksOf } from '../books/history'
import { listedBill, listedPayment } from '../books/routes'
import { stringifyFields } from '../core/collection'
import { findById } from '../core/records'
import { publicHandler, refusal, success, type AnyRecord, type Routes, type Site } from '../core/route'
import { getSocietySite } from '../site'

/** The ten digits that a user's links carry. */
export const linkKey = (userId: number) => String(7_000_000_000 + userId)

const INVALID = refusal('This link is not valid.')

const keyed = (answer: (user: User, query: AnyRecord, site: Site) => unknown) =>
  publicHandler(({ query }, site) => {
    const user = findById(site.users, query.uid)
    return user && query.key === linkKey(user.id) ? answer(user, query, getSocietySite(site, user.societyId)) : INVALID
  })

const ownRecord = <Row extends { id: number; user_id?: number }>(rows: Row[], user: User, query: AnyRecord) =>
  rows.find(({ id, user_id }) => id === Number(query.id) && user_id === user.id)

const societyOf = ({ societyId }: User, site: Site) => ({
  ...site.societies.find(({ id }) => id === societyId),
  ...societyDetails(site, societyId),
})

export const linkedDocumentRoutes: Routes = {
  'GET main/invoice': keyed((user, query, site) => {
    const bill = ownRecord(booksOf(site).bills, user, query)
    return bill ? [listedBill(bill)] : INVALID
  }),
  'GET main/receipt': keyed((user, query, site) => {
    const payment = ownRecord(booksOf(site).payments, user, query)
    const names = { name: user.name, society_name: societyOf(user, site).name }
    return payment ? success({ ...listedPayment(payment), ...names }) : INVALID
  }),
  'GET main/societyForRPT': keyed((user, _, site) => success(JSON.stringify(societyOf(user, site)))),
  'GET main/getAllSocietyConstants': keyed((_user, _query, { society }) => society.constantBySociety),
  'GET main/chargesName': keyed((_user, _query, site) =>
    success(chargesOf(site).map((one) => listedCharge(site, one))),
  ),
  'GET main/billingCycle': keyed((_, { billing_month, bill_type }, site) => {
    const ofMonth = cyclesOf(site).filter(({ cycle }) => String(cycle) === billing_month)
    const found = ofMonth.filter((cycle) => !bill_type || cycle.bill_type === Number(bill_type))
    return found.length
      ? success(found.map((cycle) => stringifyFields(cycle, CYCLE_JSON_FIELDS)))
      : refusal('There is no such cycle.')
  }),
  'GET main/getbilltemplate': keyed(() => refusal('No template is stored.')),
}
