import { formatServerDate } from '@/common/format/dates'
import { parseJsonObject, parseJsonList } from '@/common/format/decoded'
import { getFileType } from '@/common/files/fileNames'
import { containsList } from '@/common/http/reply'
import { isFlagSet, type Flag } from '@/common/society/records'
import { parseAddresses } from '@/admin/shell/notices/addressesIn'
import type { Notice } from '@/admin/shell/notices/NoticesController'
import { categoryOf } from './categories'

/** The `type` of an entry of the information form. */
export const INFORMATION_ENTRY = 2

export interface NoticeRow extends Notice {
  active: number
  is_public: number
  publish?: Flag
  /** The roles that it was published to. */
  role?: unknown
  /** A list or its JSON text. Without any, the notice is for the whole site. */
  user_ids?: unknown
  type?: number | string | null
  /** The structured body of an information entry. */
  data?: unknown
  order?: number | string | null
  videoName?: unknown
  image_url: { url: string; type: 'text' | 'img' | 'others' }[]
  video_url: { url: string; type: 'video' }[]
}

const TEXTS = ['pdf', 'PDF', 'xls', 'xlsx', 'doc', 'docx', 'txt']
const PICTURES = ['png', 'PNG', 'jpeg', 'JPEG', 'jpg', 'JPG']

function typeOf(url: string) {
  const extension = getFileType(url)
  return TEXTS.includes(extension) ? 'text' : PICTURES.includes(extension) ? 'img' : 'others'
}

export const fileEntries = (urls: string[]): NoticeRow['image_url'] => urls.map((url) => ({ url, type: typeOf(url) }))

export const videoEntries = (urls: string[]): NoticeRow['video_url'] =>
  urls.filter((url) => /\.(mp4|MP4)$/.test(url)).map((url) => ({ url, type: 'video' }))

/** A row as the service sends it, made ready for the screen. An update sends it back in this form. */
export function parseNotice(row: NoticeRow): NoticeRow {
  const [file_urls, video_urls] = [parseAddresses(row.file_urls), parseAddresses(row.video_urls)]
  return {
    ...row,
    active: Number(isFlagSet(row.active)),
    is_public: Number(isFlagSet(row.is_public)),
    file_urls,
    video_urls,
    image_url: fileEntries(file_urls),
    video_url: videoEntries(video_urls),
  }
}

const listOf = (field: unknown) => parseJsonList(field).map(String)

export const rolesOf = ({ role }: NoticeRow) => listOf(role)

export const isPublished = (row: NoticeRow) => rolesOf(row).length > 0 || isFlagSet(row.publish)

/** The other categories are shown without being published. */
export const isDraft = (row: NoticeRow) => categoryOf(row.category).publish && !isPublished(row)

export const isInformationEntry = ({ type }: NoticeRow) => Number(type) === INFORMATION_ENTRY

/** How many users it was addressed to; 0 when it went to all. */
export const recipientCount = ({ user_ids }: NoticeRow) => new Set(listOf(user_ids)).size

export const formatNoticeDate = ({ created_at }: NoticeRow) => formatServerDate(created_at)

/** What the information form writes into `data`. */
export interface Information {
  /** A facility staff category. */
  group?: string
  lines: string[]
}

function textsIn(value: unknown): string[] {
  if (value == null || value === '') return []
  return typeof value === 'object' ? Object.values(value).flatMap(textsIn) : [String(value)]
}

/** Other clients store any JSON there; its texts then become the lines. */
export function parseInformation({ data }: NoticeRow): Information {
  const value = parseJsonObject<Partial<Information>>(data)
  if (containsList(value?.lines)) return { group: value?.group, lines: textsIn(value?.lines) }
  return { lines: textsIn(value ?? data) }
}
