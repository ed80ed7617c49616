import { parseServerTime } from '../format/dates'
import type { CommentEntry } from '../ui/CommentThread.vue'
import { getPictureAddress } from '../ui/files/storedFiles'
import type { ComplaintComment } from './complaintRecord'

export function toCommentEntry({ id, name, created_at, remarks, img_src }: ComplaintComment): CommentEntry {
  return { id, author: name, time: parseServerTime(created_at), text: remarks, photo: getPictureAddress(img_src) }
}
