// The requests of the viewer at admin/report.html. They have no session, and are checked by the key in the link
// instead.
import { CYCLE_JSON_FIELDS } from '@/admin/books/cycle'
import { getSocietyDetails } from '../access/profile'
import type { User } from '../accounts/people'
import { getCharges, toChargeRow } from '../books/charges'
import { getCycles } from '../books/cycles'
import { getBooks } from '../books/sampleBooks'
import { toBillRow, toPaymentRow } from '../books/routes'
import { stringifyFields } from '../core/crudHandlers'
import { findById } from '../core/records'
import { publicHandler, refusal, success, type AnyRecord, type Routes, type Site } from '../core/route'
import { getSocietySite } from '../site'

/** The key in the links that a user gets. It has ten digits. */
export const getLinkKey = (userId: number) => String(7_000_000_000 + userId)

const INVALID_LINK = refusal('This link is not valid.')

const withLinkUser = (createReply: (user: User, query: AnyRecord, site: Site) => unknown) =>
  publicHandler(({ query }, site) => {
    const user = findById(site.users, query.uid)
    return user && query.key === getLinkKey(user.id)
      ? createReply(user, query, getSocietySite(site, user.societyId))
      : INVALID_LINK
  })

const findUserRecord = <Row extends { id: number; user_id?: number }>(rows: Row[], user: User, query: AnyRecord) =>
  rows.find(({ id, user_id }) => id === Number(query.id) && user_id === user.id)

const getSociety = ({ societyId }: User, site: Site) => ({
  ...site.societies.find(({ id }) => id === societyId),
  ...getSocietyDetails(site, societyId),
})

export const linkedDocumentRoutes: Routes = {
  'GET main/invoice': withLinkUser((user, query, site) => {
    const bill = findUserRecord(getBooks(site).bills, user, query)
    return bill ? [toBillRow(bill)] : INVALID_LINK
  }),
  'GET main/receipt': withLinkUser((user, query, site) => {
    const payment = findUserRecord(getBooks(site).payments, user, query)
    const names = { name: user.name, society_name: getSociety(user, site).name }
    return payment ? success({ ...toPaymentRow(payment), ...names }) : INVALID_LINK
  }),
  'GET main/societyForRPT': withLinkUser((user, _, site) => success(JSON.stringify(getSociety(user, site)))),
  'GET main/getAllSocietyConstants': withLinkUser((_user, _query, { society }) => society.constantBySociety),
  'GET main/chargesName': withLinkUser((_user, _query, site) =>
    success(getCharges(site).map((charge) => toChargeRow(site, charge))),
  ),
  'GET main/billingCycle': withLinkUser((_, { billing_month, bill_type }, site) => {
    const monthCycles = getCycles(site).filter(({ cycle }) => String(cycle) === billing_month)
    const cycles = monthCycles.filter((cycle) => !bill_type || cycle.bill_type === Number(bill_type))
    return cycles.length
      ? success(cycles.map((cycle) => stringifyFields(cycle, CYCLE_JSON_FIELDS)))
      : refusal('There is no such cycle.')
  }),
  'GET main/getbilltemplate': withLinkUser(() => refusal('No template is stored.')),
}
