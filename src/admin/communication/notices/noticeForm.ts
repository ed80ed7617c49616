// The values of the notice form, the checks before saving, and the record that is sent to the service.
import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'
import { getCategory, isAdvertisement } from './categories'
import {
  toFileEntries,
  INFORMATION_ENTRY,
  parseInformation,
  isInformationEntry,
  isPublished,
  getRoles,
  toVideoEntries,
  type NoticeRow,
} from './noticeRecord'

const MAX_FLASH_LENGTH = 250

export interface NoticeForm {
  /** The stored notice that the person is changing. Undefined for a new notice. */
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
  /** `keptFiles` are the files of the stored notice. `fileUrl` are the files that were uploaded since. */
  keptFiles: string[]
  fileUrl: string[]
  video_urls: string[]
  videoName?: string
  /** Whether this is an information entry: a notice with `lines` and a `group` instead of formatted text. */
  isInformation: boolean
  lines: string
  group?: string
}

export const createNoticeForm = (category: string, isInformation = false): NoticeForm => ({
  category,
  subject: '',
  notice: '',
  active: true,
  is_public: false,
  publish: getCategory(category).needsPublishing,
  send_to: 'both',
  by: 'ALL',
  mode: 'FILE',
  keptFiles: [],
  fileUrl: [],
  video_urls: [],
  isInformation,
  lines: '',
})

export function toNoticeForm(row: NoticeRow): NoticeForm {
  const roles = getRoles(row)
  const { group, lines } = parseInformation(row)
  return {
    ...createNoticeForm(row.category ?? 'NOTICE', isInformationEntry(row)),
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

export const canHaveVideo = ({ category, isInformation }: NoticeForm) => category !== 'TICKER' && !isInformation

export const usesVideo = (form: NoticeForm) => form.mode === 'VIDEO' && canHaveVideo(form)

/** The recipients of a stored notice can't be changed. */
export const canChooseRecipients = ({ row, isInformation }: NoticeForm) => !row && !isInformation

export const isForChosenRecipients = (form: NoticeForm) => canChooseRecipients(form) && form.by !== 'ALL'

function getNoticeText(form: NoticeForm): string {
  const { row, category, subject, notice } = form
  if (form.isInformation) return notice && notice !== row?.subject ? notice : subject
  if (!row && usesVideo(form)) return ''
  if (isAdvertisement(category)) return 'Advertisement'
  return notice || (category === 'FORMS' ? 'Useful Forms' : '')
}

export function createNoticeChecks(form: NoticeForm, hasRecipients: boolean): Check[] {
  const { category, isInformation } = form
  const text = getNoticeText(form)
  const canBeHidden = isAdvertisement(category) || ['MEMBER', 'HEADER'].includes(category)
  const hasVideo = usesVideo(form) && form.video_urls.length > 0
  return [
    [isInformation && !form.subject, LANG.PLEASE_GIVEN_TITLE_FOR_THE_GUIDELINES, 'subject'],
    [isInformation && !form.lines, LANG.PLEASE_ENTER_THE_INFORMATION, 'lines'],
    [!category, LANG.PLEASE_SELECT_CATEGORY, 'category'],
    [!form.subject, LANG.PLEASE_GIVE_TITLE_FOR_THE_NOTICE_INFORMATON, 'subject'],
    [!form.active && !canBeHidden, LANG.PLEASE_SPECIFY_VISIBILITY_OF_RESIDENT, 'active'],
    [isForChosenRecipients(form) && !hasRecipients, LANG.PLEASE_SELECT_A_VALID_RECEIPENT_NOTICE, 'recipients'],
    [!text && !hasVideo, LANG.PLEASE_ENETER_NOTICE_OR_UPLOAD_A_VIDEO, usesVideo(form) ? 'video' : 'notice'],
    [category === 'TICKER' && text.length > MAX_FLASH_LENGTH, LANG.FLASH_MSG, 'notice'],
  ]
}

/** Sends unchanged `data` back as it was stored, because the form may not be able to write the stored format. */
function createInformationFields({ row, lines, group }: NoticeForm) {
  const originalForm = row && toNoticeForm(row)
  const isUnchanged = originalForm?.lines === lines && originalForm.group === group
  const data = isUnchanged ? row?.data : { group, lines: lines.split('\n').filter((line) => line.trim()) }
  return { type: INFORMATION_ENTRY, data }
}

/** If a stored video was removed, sends an empty list. Flash news and information have no video fields. */
function createVideoFields(form: NoticeForm) {
  const { row, video_urls, videoName } = form
  if (!canHaveVideo(form) || !(row || video_urls.length)) return { video_urls: undefined, videoName: undefined }
  const storedVideoName = video_urls.length ? row?.videoName : undefined
  return { video_urls, videoName: videoName === undefined ? storedVideoName : [videoName] }
}

export function createNoticeBody(form: NoticeForm, userIds: readonly number[] = []) {
  const { row, category, subject, publish, keptFiles } = form
  return {
    ...(row && { ...row, image_url: toFileEntries(keptFiles), video_url: toVideoEntries(form.video_urls) }),
    category,
    subject,
    notice: getNoticeText(form),
    active: Number(form.active),
    is_public: form.is_public || 0,
    publish,
    send_to: publish ? form.send_to : undefined,
    file_urls: [...form.fileUrl, ...keptFiles],
    ...createVideoFields(form),
    ...(form.isInformation && createInformationFields(form)),
    ...(isForChosenRecipients(form) && { user_ids: userIds }),
  }
}
