import { acknowledge, pagedReply, refusal, success, type Call, type Handler, type Routes, type Site } from '../core/route'
import { HOUR, nthInCycle, timestamp, times } from '../core/sample'
import { lakeviewOnly } from '../core/share'
import { userEntry } from '../society/records'

const LETTERS = [
  ['Parking slot', 'A car has stood in my slot since Monday.\nCould the guard find its owner?'],
  ['Club house booking', 'Is the hall free on Saturday evening?'],
  ['Spare key', 'The spare key of the terrace is at the gate.'],
  ['Thank you', 'The plumber came within the hour.'],
] as const

/** Everybody who signs in finds the same two folders. */
const letters = lakeviewOnly((site) =>
  times(15, (n) => {
    const [subject, message] = nthInCycle(LETTERS, n)
    const { id, name } = site.users.find((user) => user.id === 103 + n)!
    const updated_at = timestamp(-(2 + n * 17) * HOUR)
    return { folder: n < 12 ? 'inbox' : 'sent', msg_id: 100 - n, id, name, subject, message, updated_at }
  }),
)

const folder =
  (name: string): Handler =>
  (call, site) => {
    const all = letters(site).filter((letter) => letter.folder === name)
    return { data: pagedReply(all, call).data, count: all.length }
  }

function sendToUsers({ body }: Call, site: Site) {
  const users = site.users.filter(({ id }) => body.userId?.includes(id))
  if (!users.length) return refusal('There is no such user.')
  for (const { id, name } of users) {
    const msg_id = Math.max(100, ...letters(site).map((letter) => letter.msg_id)) + 1
    const { subject, body: message } = body
    letters(site).unshift({ folder: 'sent', msg_id, id, name, subject, message, updated_at: timestamp() })
  }
  return success(undefined, 'The message has been sent.')
}

function remove(ids: number[], site: Site) {
  const kept = letters(site).filter(({ msg_id }) => !ids.includes(msg_id))
  letters(site).splice(0, Infinity, ...kept)
  return success(undefined, 'The messages have been deleted.')
}

export const mailRoutes: Routes = {
  'GET main/users': ({ user }, site) =>
    site.users.filter(({ societyId }) => societyId === user.societyId).map(userEntry),
  'GET main/inboxMessage/:page': folder('inbox'),
  'GET main/sentMessage/:page': folder('sent'),
  'POST main/sendUserMessage': sendToUsers,
  'POST main/sendGroupMessage': acknowledge('The message has been sent.'),
  'DELETE main/removeMessage/:id': ({ params }, site) => remove([Number(params.id)], site),
  'POST main/removeMessages': ({ body }, site) => remove(body.message_ids, site),
}
