import type { BadgeController, Comment, Note } from '@/admin/shell/BadgeController'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { parseJsonList } from '@/common/format/parseJson'
import { parseServerTime, type DateValue } from '@/common/format/dates'

export interface Feed {
  /** The time of the latest change that the service knows of. */
  max_time?: DateValue
  complaint: Complaint[]
  comment?: (Comment & { tag?: string })[]
}

const MAX_BELL_NOTES = 10

const toMilliseconds = (stamp: DateValue) => parseServerTime(stamp)?.getTime() ?? 0

const getNoteText = (note: Note) => (typeof note === 'string' ? note : `${note.com_no}-${note.remarks ?? ''}`)

/**
 * Collects what is new in the complaint feed since it was first loaded. New complaints are marked here and not in their
 * own records, because an update sends the complete record to the service, and would also send the mark.
 */
export class FeedNews {
  /** The ids of unopened complaints: `alreadyBold` contains the new ones, `alreadyUpdate` those that were updated. */
  readonly alreadyBold = new Set<number>()
  readonly alreadyUpdate = new Set<number>()
  private latestTimes?: { created: number; updated: number }
  /**
   * The texts of announced comments, so that no comment is announced twice. The bell icon's list is not enough for this
   * check, because it lacks older comments.
   */
  private readonly notifiedTexts = new Set<string>()

  constructor(private readonly badge: Pick<BadgeController, 'notificationArray' | 'pn'>) {}

  markNewsAndNotify({ max_time, complaint, comment }: Feed): void {
    const latestTimes = (this.latestTimes ??= { created: toMilliseconds(max_time), updated: toMilliseconds(max_time) })
    // Each complaint can raise `latestTimes`. So a new complaint is not marked if a newer one is above it in the list.
    for (const { id, created_at, updated_at } of complaint) {
      if (toMilliseconds(created_at) > latestTimes.created) this.alreadyBold.add(id)
      if (toMilliseconds(updated_at) > latestTimes.updated) this.alreadyUpdate.add(id)
      latestTimes.created = Math.max(latestTimes.created, toMilliseconds(created_at))
      latestTimes.updated = Math.max(latestTimes.updated, toMilliseconds(updated_at))
    }
    this.notifyOfComments(parseJsonList(comment).filter(({ tag }) => tag !== 'SYSTEM'))
  }

  removeBoldClass({ id }: Complaint): void {
    this.alreadyBold.delete(id)
    this.alreadyUpdate.delete(id)
  }

  private notifyOfComments(comments: Comment[]): void {
    const { notificationArray: notes, pn } = this.badge
    const wasBellEmpty = !notes.length
    for (const note of notes) this.notifiedTexts.add(getNoteText(note))
    for (const comment of comments) {
      const text = getNoteText(comment)
      if (this.notifiedTexts.has(text)) continue
      this.notifiedTexts.add(text)
      pn.com_count++
      if (wasBellEmpty) notes.push(comment)
      else if (notes.unshift(comment) > MAX_BELL_NOTES) notes.pop()
    }
  }
}
