import { getUnits } from '../books/plans'
import { createCrudHandlers } from '../core/crudHandlers'
import { refusal, success, type Handler, type Routes } from '../core/route'
import { perSite } from '../core/perSite'

const contacts = perSite((site) =>
  getUnits(site)
    .slice(0, 20)
    .flatMap(({ id: user_id }) => [
      { id: user_id * 2, user_id, name: 'Kavita Nair', mobile: '9811100001', email: 'kavita@demo.example' },
      { id: user_id * 2 + 1, user_id, name: null, mobile: '9811100002', email: '' },
    ]),
)

const notificationSettings = perSite((site) => {
  const namedContacts = contacts(site).filter(({ name }) => name)
  return new Map(namedContacts.map(({ id, user_id }) => [user_id, JSON.stringify({ COMP: [String(id)], BILL: [id] })]))
})

const contactHandlers = createCrudHandlers(contacts, {
  name: 'contact',
  filters: { user: 'user_id' },
  getRefusalReason: (row, others) =>
    others.some(({ user_id, mobile }) => user_id === row.user_id && mobile === row.mobile) && 'This number is listed.',
})

const withUnwrappedBody =
  (handler: Handler): Handler =>
  (call, site) =>
    handler({ ...call, body: { ...call.body.data, user_id: call.body.user_id } }, site)

export const contactRoutes: Routes = {
  'GET main/:society/:user/getnotifycontact': contactHandlers.list(),
  'POST main/:society/addnotifycontact': withUnwrappedBody(contactHandlers.add),
  'POST main/:society/editnotifycontact': withUnwrappedBody(contactHandlers.update),
  'POST main/:society/deletenotifycontact': ({ body, ...call }, site) => {
    const contact = contacts(site).find(({ user_id, mobile }) => user_id === body.user_id && mobile === body.contact)
    return contactHandlers.remove({ ...call, body: { id: contact?.id } }, site)
  },
  'GET main/:society/:user/getnotifysetting': ({ params }, site) => {
    const setting = notificationSettings(site).get(Number(params.user))
    return setting ? success(setting) : refusal('There is no setting.')
  },
  'POST main/:society/editnotifysetting': ({ body }, site) => {
    notificationSettings(site).set(body.user_id, body.data)
    return success(undefined, 'The setting has been saved.')
  },
}
