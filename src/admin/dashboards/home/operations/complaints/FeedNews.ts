import type { BadgeController, Comment, Note } from '@/admin/shell/BadgeController'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { parseJsonList } from '@/common/format/decoded'
import { parseServerTime, type DateValue } from '@/common/format/dates'

export interface Feed {
  /** The time of the latest change that the service knows of. */
  max_time?: DateValue
  complaint: Complaint[]
  comment?: (Comment & { tag?: string })[]
}

const BELL_HOLDS = 10

const msOf = (stamp: DateValue) => parseServerTime(stamp)?.getTime() ?? 0

const textOf = (note: Note) => (typeof note === 'string' ? note : `${note.com_no}-${note.remarks ?? ''}`)

/** What has happened in the complaint feed since it was first loaded. It is kept apart from the records, which travel back whole. */
export class FeedNews {
  /** The ids of the new and of the updated complaints that nobody has opened yet. */
  readonly alreadyBold = new Set<number>()
  readonly alreadyUpdate = new Set<number>()
  private latest?: { created: number; updated: number }
  /** A comment that has dropped off the bell's list must not ring again at each load. */
  private readonly announced = new Set<string>()

  constructor(private readonly badge: Pick<BadgeController, 'notificationArray' | 'pn'>) {}

  take({ max_time, complaint, comment }: Feed): void {
    const latest = (this.latest ??= { created: msOf(max_time), updated: msOf(max_time) })
    // `latest` advances during the loop, so a complaint that is listed after a newer one gets no mark.
    for (const { id, created_at, updated_at } of complaint) {
      if (msOf(created_at) > latest.created) this.alreadyBold.add(id)
      if (msOf(updated_at) > latest.updated) this.alreadyUpdate.add(id)
      latest.created = Math.max(latest.created, msOf(created_at))
      latest.updated = Math.max(latest.updated, msOf(updated_at))
    }
    this.announce(parseJsonList(comment).filter(({ tag }) => tag !== 'SYSTEM'))
  }

  removeBoldClass({ id }: Complaint): void {
    this.alreadyBold.delete(id)
    this.alreadyUpdate.delete(id)
  }

  private announce(comments: Comment[]): void {
    const { notificationArray: notes, pn } = this.badge
    const isFirstFilling = !notes.length
    for (const note of notes) this.announced.add(textOf(note))
    for (const comment of comments) {
      const text = textOf(comment)
      if (this.announced.has(text)) continue
      this.announced.add(text)
      pn.com_count++
      if (isFirstFilling) notes.push(comment)
      else if (notes.unshift(comment) > BELL_HOLDS) notes.pop()
    }
  }
}
