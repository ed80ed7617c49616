import { serverTime } from '../format/dates'
import type { ThreadEntry } from '../ui/CommentThread.vue'
import { storedImage } from '../ui/files/storedFiles'
import type { ComplaintComment } from './complaintRecord'

export function threadEntry({ id, name, created_at, remarks, img_src }: ComplaintComment): ThreadEntry {
  return { id, author: name, time: serverTime(created_at), text: remarks, photo: storedImage(img_src) }
}
