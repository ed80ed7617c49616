import {
  acknowledge,
  pagedReply,
  refusal,
  success,
  type Call,
  type Handler,
  type Routes,
  type Site,
} from '../core/route'
import { HOUR, nthInCycle, timestamp, times } from '../core/sampleHelpers'
import { lakeviewOnly } from '../core/perSite'
import { toUserEntry } from '../society/records'

const LETTER_SAMPLES = [
  ['Parking slot', 'A car has stood in my slot since Monday.\nCould the guard find its owner?'],
  ['Club house booking', 'Is the hall free on Saturday evening?'],
  ['Spare key', 'The spare key of the terrace is at the gate.'],
  ['Thank you', 'The plumber came within the hour.'],
] as const

/** The inbox and the folder of sent letters. All users see the same letters. */
const letters = lakeviewOnly((site) =>
  times(15, (n) => {
    const [subject, message] = nthInCycle(LETTER_SAMPLES, n)
    const { id, name } = site.users.find((user) => user.id === 103 + n)!
    const updated_at = timestamp(-(2 + n * 17) * HOUR)
    return { folder: n < 12 ? 'inbox' : 'sent', msg_id: 100 - n, id, name, subject, message, updated_at }
  }),
)

const createFolderHandler =
  (folderName: string): Handler =>
  (call, site) => {
    const folderLetters = letters(site).filter((letter) => letter.folder === folderName)
    return { data: pagedReply(folderLetters, call).data, count: folderLetters.length }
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

function deleteLetters(ids: number[], site: Site) {
  const remainingLetters = letters(site).filter(({ msg_id }) => !ids.includes(msg_id))
  letters(site).splice(0, Infinity, ...remainingLetters)
  return success(undefined, 'The messages have been deleted.')
}

export const mailRoutes: Routes = {
  'GET main/users': ({ user }, site) =>
    site.users.filter(({ societyId }) => societyId === user.societyId).map(toUserEntry),
  'GET main/inboxMessage/:page': createFolderHandler('inbox'),
  'GET main/sentMessage/:page': createFolderHandler('sent'),
  'POST main/sendUserMessage': sendToUsers,
  'POST main/sendGroupMessage': acknowledge('The message has been sent.'),
  'DELETE main/removeMessage/:id': ({ params }, site) => deleteLetters([Number(params.id)], site),
  'POST main/removeMessages': ({ body }, site) => deleteLetters(body.message_ids, site),
}
