import type { HistoryChange, PPMComment } from '@/vantix/records/comment'
import { pagedReply, refusal, success, type Handler, type AnyRecord, type Routes } from '../core/route'
import { HOUR, nextId, timestamp } from '../core/sampleHelpers'
import { getSamplePhotoUrl } from '../files/routes'
import type { Graph } from './graph'
import { SUPERVISOR_ID, TECHNICIAN_ID } from './people'

declare module '../core/route' {
  interface Site {
    comments: ReturnType<typeof createSampleComments>
  }
}

/** Either a comment with the captions of its photos, or a list of changes. */
type SampleEntry = [by: number, text: string, ...photos: string[]] | [by: number, changes: HistoryChange[]]

/** Oldest first. */
const THREADS: [label: string, name: string, entries: SampleEntry[]][] = [
  [
    'ASSET',
    'Fire pump',
    [
      [1, [{ name: 'Make', tag: 'added', to: 'Aquaforce' }]],
      [SUPERVISOR_ID, 'Handed over by the builder with all test reports.'],
      [TECHNICIAN_ID, 'The name plate and the panel, for the record.', 'Name plate', 'Control panel'],
      [
        TECHNICIAN_ID,
        [{ name: 'Photos', tag: 'added', type: 'array', from: [], to: [getSamplePhotoUrl('Name plate')] }],
      ],
      [13, 'Starts at 5.5 bar and holds 7 bar.'],
      [TECHNICIAN_ID, 'The gland drips a little. Tightened by a quarter turn.'],
      [SUPERVISOR_ID, 'Please order a set of gland packing before the monsoon.'],
      [12, 'Ordered. The vendor says ten days.'],
      [SUPERVISOR_ID, [{ name: 'Condition', tag: 'updated', from: 'Fair', to: 'Good' }]],
      [TECHNICIAN_ID, 'New packing fitted.\nNo drip after twenty minutes of running.', 'New packing'],
    ],
  ],
  [
    'WORKORDER',
    'Weekly check of the fire pump',
    [
      [SUPERVISOR_ID, [{ name: 'Priority', tag: 'updated', from: 'Normal', to: 'High' }]],
      [SUPERVISOR_ID, 'The fire officer visits on Friday. Please finish this before then.'],
      [TECHNICIAN_ID, 'Will do. The gauge glass is cracked, but it still reads.', 'Pressure gauge'],
    ],
  ],
  [
    'WORKORDER',
    'Stop the leak at the booster pump',
    [[SUPERVISOR_ID, 'Water is pooling at the ramp. Put up the warning sign first.', 'Leaking gland']],
  ],
  ['LOCATION', 'Pump room', [[SUPERVISOR_ID, 'The key is at the main gate. Sign for it in the register.']]],
]

export function createSampleComments(graph: Graph): PPMComment[] {
  const comments = THREADS.flatMap(([label, name, entries]) =>
    entries.map(([created_by, content, ...photos], n) => ({
      ref_uuid: graph.findAll(label, { Name: name })[0]!.uuid,
      type: label === 'WORKORDER' ? 'WO' : label,
      created_by,
      created_at: timestamp((n - entries.length) * (label === 'WORKORDER' ? HOUR / 4 : 50 * HOUR)),
      ...(typeof content === 'string'
        ? { tag: 'C' as const, comment: content, data: { attachments: photos.map(getSamplePhotoUrl) } }
        : { tag: 'H' as const, comment: '', data: { history: content } }),
    })),
  )
  return comments.map((comment, n) => ({ id: n + 1, ...comment }))
}

const withComment =
  (handle: (comment: PPMComment, body: AnyRecord, comments: PPMComment[]) => unknown): Handler =>
  ({ body }, { comments }) => {
    const comment = comments.find(({ id }) => id === body.id)
    return comment ? handle(comment, body, comments) : refusal('This comment does not exist any more.')
  }

export const commentRoutes: Routes = {
  'GET ppm/v3/comments': (call, { comments }) => {
    const { ref_uuid, type, tag, order } = call.query
    const thread = comments.filter((one) => one.ref_uuid === ref_uuid && one.type === type && (!tag || one.tag === tag))
    return pagedReply(order === 'asc' ? thread : thread.reverse(), call)
  },
  'POST ppm/v3/comment': ({ body, user }, { comments }) => {
    comments.push({ ...(body as PPMComment), id: nextId(comments), created_by: user.id, created_at: timestamp() })
    return success(comments.at(-1), 'Comment added.')
  },
  'PUT ppm/v3/comment': withComment((comment, body) => success(Object.assign(comment, body), 'Comment updated.')),
  'DELETE ppm/v3/comment': withComment((comment, _, comments) =>
    success(comments.splice(comments.indexOf(comment), 1)[0], 'Comment deleted.'),
  ),
}
