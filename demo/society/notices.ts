import type { Constant } from '@/common/society/records'
import type { User } from '../accounts/people'
import { findUnit } from '../books/plans'
import { createCrudHandlers, LIST_FORMATS } from '../core/collection'
import { findById } from '../core/records'
import { acknowledge, refusal, success, type AnyRecord, type Routes, type Site } from '../core/route'
import { DAY, HOUR, timestamp } from '../core/sample'
import { photoAddress } from '../files/routes'

interface Notice extends AnyRecord {
  id: number
  /** Those it was published to; none while it is a draft. */
  role: string[] | null
  readBy: number[]
}

const BOTH = ['owner', 'tenant']

const NOTICES: [category: string, subject: string, text: string][] = [
  ['HEADER', 'Annual general meeting', 'On the last Sunday of the month, at 11:00 in the clubhouse.'],
  ['HEADER', 'Solar panels are running', 'The roofs of towers A and B now light all common areas.'],
  ['FOOTER', 'Estate office', 'Open Monday to Saturday, 9:00 to 18:00. At night, call the main gate.'],
  ['NOTICE', 'Water tank cleaning', 'Water will be off in <b>tower C</b> tomorrow from 10:00 to 12:00.'],
  ['NOTICE', 'Lift service', 'The lift of tower A is serviced on Friday morning.'],
  ['NOTICE', 'Fire drill', 'Please use the stairs and gather at the main gate when the alarm sounds on Saturday.'],
]

const entry = (lines: string[], group?: string) => ({ type: 2, data: JSON.stringify({ group, lines }) })

/** From long before anybody's last sign-in, and read by the demo accounts, so that none pops up. */
const OLDER: [category: string, subject: string, text: string, more?: AnyRecord][] = [
  ['TICKER', 'Main gate closed tonight', '<p>Please use the north gate after 22:00.</p>'],
  [
    'NOTICE',
    'New play area',
    '<p>It is open from 7:00 to 20:00.</p>',
    { file_urls: photoAddress('Play area'), active: '1' },
  ],
  ['NOTICE', 'Pest control in tower D', '<p>The dates will follow.</p>', { role: null, readBy: [] }],
  ['COMMON', 'Quiet hours', 'Quiet hours', entry(['No loud music from 22:00 to 7:00.', 'No drilling on Sundays.'])],
  ['MEMBER', 'Meera Nair', 'Meera Nair', entry(['Estate Manager', '9800000001'], 'Estate Office')],
  ['FORMS', 'Moving in', 'Useful Forms', { file_urls: JSON.stringify([photoAddress('Move-in form')]) }],
  ['SCREEN', 'Summer swimming classes', 'Advertisement', { active: '0', file_urls: [photoAddress('Swimming')] }],
]

export const sampleNotices = (): Notice[] =>
  [
    ...NOTICES.map(([category, subject, text], n) => ({
      category,
      subject,
      notice: `<p>${text}</p>`,
      file_urls: n % 2 ? null : '[]',
      created_at: timestamp(-(n + 1) * HOUR),
      readBy: [103, 108, 152],
    })),
    ...OLDER.map(([category, subject, notice, more], n) => ({
      category,
      subject,
      notice,
      created_at: timestamp(-(n + 9) * DAY),
      readBy: [1, 2, 4, 5, 6, 103, 120],
      ...more,
    })),
  ].map((notice, n) => ({ id: n + 1, active: 1, is_public: '0', role: BOTH, ...notice }))

const ADDRESSED = ['NOTICE', 'TICKER', 'COMMON']

/** The categories that decorate the pages or are only looked up need no publishing. */
function reaches({ active, category, role, user_ids }: Notice, user: User, site: Site): boolean {
  // A family reads what its unit is sent.
  const recipient = findUnit(site, user.flat_no) ?? user
  const isOut = ADDRESSED.includes(category) ? role?.includes(user.role === 'tenant' ? 'tenant' : 'owner') : true
  return Boolean(Number(active) && isOut && (!user_ids || JSON.parse(user_ids).includes(recipient.id)))
}

const listed = (rows: Notice[], user: User) =>
  rows.map(({ readBy, ...notice }) => ({ ...notice, is_read: Number(readBy.includes(user.id)) }))

const asText = (value: unknown) => (value && typeof value !== 'string' ? JSON.stringify(value) : value)

const notices = createCrudHandlers<Notice>(({ society }) => society.notices, {
  name: 'notice',
  getComputedFields: (row, { body: { publish, send_to } }) => ({
    role: publish ? (send_to === 'both' ? BOTH : [send_to]) : publish === false ? null : row.role,
    publish: undefined,
    user_ids: asText(row.user_ids),
    data: asText(row.data),
    created_at: row.created_at ?? timestamp(),
    readBy: row.readBy ?? [],
  }),
})

const constants = createCrudHandlers<Constant>(({ society }) => society.constantBySociety, {
  name: 'group',
  filters: { type: 'type' },
})

const noticeOf = ({ society }: Site, id: unknown) => findById(society.notices, id)

export const noticeRoutes: Routes = {
  'GET main/myNotices': ({ query, user }, site) =>
    success(
      listed(
        site.society.notices.filter(
          (notice) => (!query.category || notice.category === query.category) && reaches(notice, user, site),
        ),
        user,
      ),
    ),
  'GET main/activeNotice/:society': ({ user }, site) =>
    success(
      listed(
        site.society.notices.filter(({ active, category }) => Number(active) && category === 'NOTICE'),
        user,
      ),
    ),
  'GET main/allNotice': ({ user }, site) =>
    success(
      listed(
        site.society.notices.filter((notice) => reaches(notice, user, site)),
        user,
      ),
    ),
  'GET main/v2/society/:society/allNotice': (call, site) => {
    const { query, user } = call
    const isShown = (notice: Notice) =>
      query.category.includes(notice.category) && (!user.flat_no || reaches(notice, user, site))
    const newestFirst = site.society.notices.toSorted((one, other) => other.created_at.localeCompare(one.created_at))
    return LIST_FORMATS.total(listed(newestFirst.filter(isShown), user), call)
  },
  'POST main/addNotice': notices.add,
  'POST main/updateNotice': notices.update,
  'DELETE main/deletenotice/:id': notices.remove,
  'POST main/deleteVideo': acknowledge('The video has been deleted.'),
  'POST main/publishnotice': ({ body }, site) => {
    const notice = noticeOf(site, body.id)
    if (!notice) return refusal('There is no such notice.')
    notice.role ??= BOTH
    return success(undefined, 'The notice has been published.')
  },
  'PUT main/notice/markread': ({ query, user }, site) => {
    noticeOf(site, query.id)?.readBy.push(user.id)
    return success(undefined, 'The notice has been marked as read.')
  },
  'GET main/notice/getReadby': ({ query }, site) => {
    const notice = noticeOf(site, query.id)
    const readers = site.users.filter(({ id, flat_no }) => flat_no && notice?.readBy.includes(id))
    if (!readers.length) return refusal('Nobody has read this notice yet.')
    return success(readers.map(({ name, flat_no }) => ({ name, flat_no, created_at: notice!.created_at })))
  },
  'GET main/society/:society/constant': constants.list(),
  'POST main/society/:society/constant': constants.add,
}
