import { success, type Routes } from '../core/route'
import { HOUR, stamp } from '../core/sample'

const NOTICES: [category: string, subject: string, text: string][] = [
  ['HEADER', 'Annual general meeting', 'On the last Sunday of the month, at 11:00 in the clubhouse.'],
  ['HEADER', 'Solar panels are running', 'The roofs of towers A and B now light all common areas.'],
  ['FOOTER', 'Estate office', 'Open Monday to Saturday, 9:00 to 18:00. At night, call the main gate.'],
  ['NOTICE', 'Water tank cleaning', 'Water will be off in <b>tower C</b> tomorrow from 10:00 to 12:00.'],
  ['NOTICE', 'Lift service', 'The lift of tower A is serviced on Friday morning.'],
  ['NOTICE', 'Fire drill', 'Please use the stairs and gather at the main gate when the alarm sounds on Saturday.'],
]

export const sampleNotices = () =>
  NOTICES.map(([category, subject, text], n) => ({
    id: n + 1,
    category,
    subject,
    notice: `<p>${text}</p>`,
    active: 1,
    file_urls: n % 2 ? null : '[]',
    created_at: stamp(-(n + 1) * HOUR),
    readBy: [] as number[],
  }))

export const noticeRoutes: Routes = {
  'GET main/myNotices': ({ query, user }, { society }) =>
    success(
      society.notices
        .filter(({ category }) => !query.category || category === query.category)
        .map(({ readBy, ...notice }) => ({ ...notice, is_read: readBy.includes(user.id) ? 1 : 0 })),
    ),
  'PUT main/notice/markread': ({ query, user }, { society }) => {
    society.notices.find(({ id }) => id === Number(query.id))?.readBy.push(user.id)
    return success(undefined, 'The notice has been marked as read.')
  },
}
