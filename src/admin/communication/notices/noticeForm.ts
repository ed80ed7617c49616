// What the composer holds, what it must satisfy, and the record that is made of it.
import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'
import { categoryOf, isAdvertisement } from './categories'
import {
  fileEntries,
  INFORMATION_ENTRY,
  parseInformation,
  isInformationEntry,
  isPublished,
  rolesOf,
  videoEntries,
  type NoticeRow,
} from './noticeRecord'

const LONGEST_FLASH = 250

export interface NoticeForm {
  /** The listed notice that is being changed. */
  row?: NoticeRow
  category: string
  subject: string
  notice: string
  active: boolean
  is_public: boolean
  publish: boolean
  send_to: string
  by: 'ALL' | 'CHOSEN'
  mode: 'FILE' | 'VIDEO'
  /** The files that the row had, and those uploaded since. */
  keptFiles: string[]
  fileUrl: string[]
  video_urls: string[]
  videoName?: string
  /** An information entry has lines, and a staff category, in place of the editor's text. */
  isEntry: boolean
  lines: string
  group?: string
}

export const newForm = (category: string, isEntry = false): NoticeForm => ({
  category,
  subject: '',
  notice: '',
  active: true,
  is_public: false,
  publish: categoryOf(category).publish,
  send_to: 'both',
  by: 'ALL',
  mode: 'FILE',
  keptFiles: [],
  fileUrl: [],
  video_urls: [],
  isEntry,
  lines: '',
})

export function formOfRow(row: NoticeRow): NoticeForm {
  const roles = rolesOf(row)
  const { group, lines } = parseInformation(row)
  return {
    ...newForm(row.category ?? 'NOTICE', isInformationEntry(row)),
    row,
    subject: row.subject ?? '',
    notice: row.notice ?? '',
    active: Boolean(row.active),
    is_public: Boolean(row.is_public),
    publish: isPublished(row),
    send_to: roles.length === 1 ? roles[0]! : 'both',
    mode: row.video_urls.length ? 'VIDEO' : 'FILE',
    keptFiles: row.file_urls,
    video_urls: row.video_urls,
    lines: lines.join('\n'),
    group,
  }
}

export const takesVideo = ({ category, isEntry }: NoticeForm) => category !== 'TICKER' && !isEntry

export const isVideo = (form: NoticeForm) => form.mode === 'VIDEO' && takesVideo(form)

/** A notice keeps the recipients that it was added with. */
export const takesRecipients = ({ row, isEntry }: NoticeForm) => !row && !isEntry

export const hasChosenRecipients = (form: NoticeForm) => takesRecipients(form) && form.by !== 'ALL'

function textOf(form: NoticeForm): string {
  const { row, category, subject, notice } = form
  if (form.isEntry) return notice && notice !== row?.subject ? notice : subject
  if (!row && isVideo(form)) return ''
  if (isAdvertisement(category)) return 'Advertisement'
  return notice || (category === 'FORMS' ? 'Useful Forms' : '')
}

export function noticeChecks(form: NoticeForm, hasRecipients: boolean): Check[] {
  const { category, isEntry } = form
  const text = textOf(form)
  const mayBeHidden = isAdvertisement(category) || ['MEMBER', 'HEADER'].includes(category)
  const hasVideo = isVideo(form) && form.video_urls.length > 0
  return [
    [isEntry && !form.subject, LANG.PLEASE_GIVEN_TITLE_FOR_THE_GUIDELINES, 'subject'],
    [isEntry && !form.lines, LANG.PLEASE_ENTER_THE_INFORMATION, 'lines'],
    [!category, LANG.PLEASE_SELECT_CATEGORY, 'category'],
    [!form.subject, LANG.PLEASE_GIVE_TITLE_FOR_THE_NOTICE_INFORMATON, 'subject'],
    [!form.active && !mayBeHidden, LANG.PLEASE_SPECIFY_VISIBILITY_OF_RESIDENT, 'active'],
    [hasChosenRecipients(form) && !hasRecipients, LANG.PLEASE_SELECT_A_VALID_RECEIPENT_NOTICE, 'recipients'],
    [!text && !hasVideo, LANG.PLEASE_ENETER_NOTICE_OR_UPLOAD_A_VIDEO, isVideo(form) ? 'video' : 'notice'],
    [category === 'TICKER' && text.length > LONGEST_FLASH, LANG.FLASH_MSG, 'notice'],
  ]
}

/** Data that nobody changed goes back as it came, since it may have a shape that the form cannot write. */
function entryFields({ row, lines, group }: NoticeForm) {
  const before = row && formOfRow(row)
  const isUnchanged = before?.lines === lines && before.group === group
  const data = isUnchanged ? row?.data : { group, lines: lines.split('\n').filter((line) => line.trim()) }
  return { type: INFORMATION_ENTRY, data }
}

/** An update sends an empty list where a video was taken away. A flash has no video fields at all. */
function videoFields(form: NoticeForm) {
  const { row, video_urls, videoName } = form
  if (!takesVideo(form) || !(row || video_urls.length)) return { video_urls: undefined, videoName: undefined }
  const keptName = video_urls.length ? row?.videoName : undefined
  return { video_urls, videoName: videoName === undefined ? keptName : [videoName] }
}

export function noticeBody(form: NoticeForm, userIds: readonly number[] = []) {
  const { row, category, subject, publish, keptFiles } = form
  return {
    ...(row && { ...row, image_url: fileEntries(keptFiles), video_url: videoEntries(form.video_urls) }),
    category,
    subject,
    notice: textOf(form),
    active: Number(form.active),
    is_public: form.is_public || 0,
    publish,
    send_to: publish ? form.send_to : undefined,
    file_urls: [...form.fileUrl, ...keptFiles],
    ...videoFields(form),
    ...(form.isEntry && entryFields(form)),
    ...(hasChosenRecipients(form) && { user_ids: userIds }),
  }
}
