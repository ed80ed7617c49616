import { formatServerDate } from '@/common/format/dates'
import { parseJsonObject, parseJsonList } from '@/common/format/parseJson'
import { getFileType } from '@/common/files/fileNames'
import { containsList } from '@/common/http/reply'
import { isFlagSet, type Flag } from '@/common/society/records'
import { parseAddresses } from '@/admin/shell/notices/parseAddresses'
import type { Notice } from '@/admin/shell/notices/NoticesController'
import { getCategory } from './categories'

/** The `type` of a notice that consists of plain lines instead of formatted text. */
export const INFORMATION_ENTRY = 2

export interface NoticeRow extends Notice {
  active: number
  is_public: number
  publish?: Flag
  /** The roles to which the notice was published. */
  role?: unknown
  /** The recipients, as a list or as JSON text. Without recipients, the notice is for the whole site. */
  user_ids?: unknown
  type?: number | string | null
  /** The content of an information entry. `parseInformation` reads it. */
  data?: unknown
  order?: number | string | null
  videoName?: unknown
  image_url: { url: string; type: 'text' | 'img' | 'others' }[]
  video_url: { url: string; type: 'video' }[]
}

const DOCUMENT_EXTENSIONS = ['pdf', 'PDF', 'xls', 'xlsx', 'doc', 'docx', 'txt']
const PICTURE_EXTENSIONS = ['png', 'PNG', 'jpeg', 'JPEG', 'jpg', 'JPG']

function getFileKind(url: string) {
  const extension = getFileType(url)
  return DOCUMENT_EXTENSIONS.includes(extension) ? 'text' : PICTURE_EXTENSIONS.includes(extension) ? 'img' : 'others'
}

export const toFileEntries = (urls: string[]): NoticeRow['image_url'] =>
  urls.map((url) => ({ url, type: getFileKind(url) }))

export const toVideoEntries = (urls: string[]): NoticeRow['video_url'] =>
  urls.filter((url) => /\.(mp4|MP4)$/.test(url)).map((url) => ({ url, type: 'video' }))

/** Converts a notice from the service for the screen. An update sends it back in the converted form. */
export function parseNotice(row: NoticeRow): NoticeRow {
  const [file_urls, video_urls] = [parseAddresses(row.file_urls), parseAddresses(row.video_urls)]
  return {
    ...row,
    active: Number(isFlagSet(row.active)),
    is_public: Number(isFlagSet(row.is_public)),
    file_urls,
    video_urls,
    image_url: toFileEntries(file_urls),
    video_url: toVideoEntries(video_urls),
  }
}

const parseTexts = (field: unknown) => parseJsonList(field).map(String)

export const getRoles = ({ role }: NoticeRow) => parseTexts(role)

export const isPublished = (row: NoticeRow) => getRoles(row).length > 0 || isFlagSet(row.publish)

/** Categories that need no publishing have no drafts, because their records are visible at once. */
export const isDraft = (row: NoticeRow) => getCategory(row.category).needsPublishing && !isPublished(row)

export const isInformationEntry = ({ type }: NoticeRow) => Number(type) === INFORMATION_ENTRY

/** The number of users to whom the notice was sent. 0 means that it was sent to all. */
export const getRecipientCount = ({ user_ids }: NoticeRow) => new Set(parseTexts(user_ids)).size

export const formatNoticeDate = ({ created_at }: NoticeRow) => formatServerDate(created_at)

/** The content of an information entry, which is a notice that consists of plain lines. */
export interface Information {
  /** The name of a staff category. */
  group?: string
  lines: string[]
}

function collectTexts(value: unknown): string[] {
  if (value == null || value === '') return []
  return typeof value === 'object' ? Object.values(value).flatMap(collectTexts) : [String(value)]
}

/** Other apps may store any JSON in `data`. Then every text in it becomes a line. */
export function parseInformation({ data }: NoticeRow): Information {
  const value = parseJsonObject<Partial<Information>>(data)
  if (containsList(value?.lines)) return { group: value?.group, lines: collectTexts(value?.lines) }
  return { lines: collectTexts(value ?? data) }
}
