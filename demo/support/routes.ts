// The support desk of the company that operates the services. Administrators send their questions there.
import { createCrudHandlers } from '../core/crudHandlers'
import { success, type AnyRecord, type Routes } from '../core/route'
import { DAY, nextId, timestamp } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'
import { storeFile } from '../files/routes'

const CATEGORIES = ['Billing', 'Maintenance'].map((name, n) => ({ id: n + 1, name }))
/**
 * The id joins the category's id and the position: Billing gets 10 and 11, Maintenance 20 and 21.
 * This stays unique for up to ten names per category.
 */
const SUB_CATEGORIES = CATEGORIES.flatMap(({ id }) =>
  ['Question', 'Fault'].map((name, n) => ({ id: id * 10 + n, name, complaint_category_id: id })),
)

/**
 * The age is in days and defaults to a ticket raised now. The visible number comes from the id, so
 * ticket 3 is SUP-4103.
 */
const createTicket = (id: number, status: string, description: string, age = 0) => ({
  id,
  com_no: `SUP-${4100 + id}`,
  status,
  description,
  complaint_type: 1,
  created_at: timestamp(-age * DAY),
})

/**
 * The newest ticket stands first, and new ones are put at the front to keep that order.
 */
const tickets = perSite(() => [
  createTicket(3, 'Open', 'The logo is missing on receipts.', 1),
  createTicket(2, 'Open', 'How do we add a second bill plan?', 4),
  createTicket(1, 'Closed', 'Please correct our GST number.', 20),
])
const comments = perSite((): (AnyRecord & { id: number })[] => [
  { id: 1, comp_id: 3, name: 'Support', remarks: 'We are looking into it.', created_at: timestamp(-DAY / 2) },
])
/**
 * The update route changes this object in place, and the profile route then reads the same object.
 */
const contactDetails = perSite(() => ({ phone_no: '9800000001', email: 'office@demo.example' }))

const ticketHandlers = createCrudHandlers(tickets, { name: 'ticket', filters: { status: 'status' } })

export const supportRoutes: Routes = {
  'GET main/support/getUserProfileData': (_, site) => success(contactDetails(site)),
  'POST main/support/updateUser/:society': ({ body }, site) =>
    success(Object.assign(contactDetails(site), { phone_no: body.mobile, email: body.email })),
  'GET main/support/getcomplaintcategory': () => success(CATEGORIES),
  'GET main/support/getcomplaintsubcategory': () => success(SUB_CATEGORIES),
  'GET main/support/my/complaints': ticketHandlers.list(),
  'PUT main/support/updateComplaint': ticketHandlers.update,
  'GET main/support/allComplaintCountAndTypeList': (_, site) => {
    // Tickets are counted by status across both categories. A ticket with a status other than the
    // two listed below appears in neither count.
    const countTickets = (status: string) => ({
      status,
      count: tickets(site).filter((one) => one.status === status).length,
    })
    return { complaintTypeList: CATEGORIES, allComplaintCount: { countByStatus: ['Open', 'Closed'].map(countTickets) } }
  },
  'POST main/support/addComplaint': async ({ body: { file, description, complaint_type } }, site) => {
    // The file is stored before the new id is taken. No other request can then run between reading
    // the highest id and adding the ticket, which keeps two simultaneous tickets from sharing an
    // id.
    const otherFields = { complaint_type: Number(complaint_type), img_src: file && (await storeFile(site, file)) }
    // `otherFields` comes last because it has to replace the fixed `complaint_type` of 1 that
    // `createTicket` sets.
    const newTicket = { ...createTicket(nextId(tickets(site)), 'Open', description), ...otherFields }
    tickets(site).unshift(newTicket)
    return success({ complaint_no: newTicket.com_no }, 'The ticket has been raised.')
  },
  'GET main/support/comment/:id': ({ params }, site) =>
    comments(site).filter(({ comp_id }) => comp_id === Number(params.id)),
  'POST main/support/addComment': async ({ body: { file, remarks, comp_id }, user: { name } }, site) => {
    // As with tickets, the wait for the file comes before the id is chosen.
    const img_src = file && (await storeFile(site, file))
    // `comp_id` is stored as a number because the route that reads comments compares it strictly
    // with a number.
    comments(site).unshift({
      id: nextId(comments(site)),
      comp_id: Number(comp_id),
      name,
      remarks,
      img_src,
      created_at: timestamp(),
    })
    return success(undefined, 'The comment has been added.')
  },
}
