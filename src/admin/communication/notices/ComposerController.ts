import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/quietly'
import { isNoError, RefusedError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { askQuestion } from '@/common/ui/dialogs/ask'
import type { FileRules } from '@/common/ui/files/fileRules'
import { validateForm } from '@/common/ui/inputs/checks'
import { RecipientsController } from '../recipients/RecipientsController'
import { uploadPublicFile, getNameWithoutExtension, UPLOAD_REPORT, getUploadedAddress } from '@/common/files/publicUpload'
import { formOfRow, hasChosenRecipients, newForm, noticeBody, noticeChecks, type NoticeForm } from './noticeForm'
import type { NoticeRow } from './noticeRecord'

export const FILES: FileRules = {
  extensions: ['png', 'jpeg', 'jpg', 'pdf', 'xls', 'xlsx', 'zip', 'txt', 'doc', 'docx'],
  wrongTypeText: LANG.PLEASE_SELECT_PDF_JPEG_FILE,
}
export const VIDEOS: FileRules = { extensions: ['mp4'], wrongTypeText: LANG.PLEASE_SELECT_MP4_FILE }

/** How every write of a notice is told. */
export const NOTICE_WRITE = { isAccepted: isNoError, fallbackText: LANG.GETTING_SOME_ISSUES_PLEASE_RELOAD_THE_PAGE }

export const removeStoredVideo = (url: string) => ignoreFailure(DataService.postRequest('deleteVideo', { url }))

/** Before what was composed is lost. */
export const mayErase = (line: string) => askQuestion({ heading: LANG.TITLE_WAR, lines: [line], isDangerous: true })

/** Another notice can be begun while a save is out. */
const saveOf = ({ row, subject }: NoticeForm) => `save ${row?.id ?? subject}`

/** Adds and changes a notice. Files go to the document service as they are chosen; the notice holds their addresses. */
export class ComposerController extends Controller {
  noticeObj = newForm('NOTICE')
  readonly recipients = this.addController(new RecipientsController())

  constructor(
    /** A listed notice as the service has it now. */
    private readonly current: (row: NoticeRow) => Promise<NoticeRow>,
  ) {
    super()
  }

  /** While it holds, the form can't be changed: the reply will close it. */
  get isSaving(): boolean {
    return this.isPending(saveOf(this.noticeObj))
  }

  get uploadedFiles(): string[] {
    return [...this.noticeObj.keptFiles, ...this.noticeObj.fileUrl]
  }

  /** Saving now would publish the notice without what is on its way. */
  get isUploading(): boolean {
    return this.isPending('upload')
  }

  /** The video was uploaded for this draft, so no stored notice shows it. */
  get hasNewVideo(): boolean {
    return this.noticeObj.videoName !== undefined
  }

  begin(form: NoticeForm): void {
    this.cancelPending('upload')
    this.noticeObj = form
    this.recipients.clear()
  }

  reset(): void {
    this.begin(newForm(this.noticeObj.category, this.noticeObj.isEntry))
  }

  change(form: NoticeForm): void {
    if (form.by !== this.noticeObj.by) this.recipients.clear()
    this.noticeObj = form
  }

  async setFiles(file: File): Promise<void> {
    const url = await this.upload(file)
    if (url) this.noticeObj.fileUrl.push(url)
  }

  removeImage(address: string): void {
    const { keptFiles, fileUrl } = this.noticeObj
    const others = (urls: string[]) => urls.filter((url) => url !== address)
    Object.assign(this.noticeObj, { keptFiles: others(keptFiles), fileUrl: others(fileUrl) })
  }

  async addVideo(file: File): Promise<void> {
    const url = await this.upload(file)
    if (url) Object.assign(this.noticeObj, { video_urls: [url], videoName: getNameWithoutExtension(file) })
  }

  /** The video of a stored notice stays on the service, since the change may yet be cancelled. */
  async deleteVideo(): Promise<void> {
    const unused = this.hasNewVideo && this.noticeObj.video_urls[0]
    Object.assign(this.noticeObj, { video_urls: [], videoName: undefined })
    if (unused) await removeStoredVideo(unused)
  }

  /** A notice has files or a video, never both. */
  async checkAndEmptyFile(mode: NoticeForm['mode']): Promise<void> {
    const { video_urls, notice } = this.noticeObj
    if (mode === this.noticeObj.mode) return
    const [isLoss, question, emptied] =
      mode === 'FILE'
        ? [
            video_urls.length,
            LANG.DO_YOU_REALLY_WANT_SWITCH_TO_FILE_ALL_YOUR_DATA_WILL_ERASE,
            { video_urls: [], videoName: undefined },
          ]
        : [this.uploadedFiles.length || notice, LANG.DO_YPU_REALLY_WANT_TO_VIDEO, { keptFiles: [], fileUrl: [] }]
    if (isLoss && !(await mayErase(question))) return
    this.cancelPending('upload')
    Object.assign(this.noticeObj, emptied, { mode })
  }

  /** Whether the service has accepted it. */
  async addNotice(): Promise<boolean> {
    const { noticeObj: form, recipients } = this
    const hasRecipients = recipients.count + recipients.chosen.groups.length > 0
    if (this.isUploading || !validateForm(noticeChecks(form, hasRecipients))) return false

    let userIds: number[] = []
    const first = async () => {
      if (!hasChosenRecipients(form)) return
      userIds = await recipients.userIds()
      // Without anybody, it would go to the whole site.
      if (!userIds.length) throw new RefusedError(LANG.PLEASE_SELECT_A_VALID_RECEIPENT_NOTICE)
    }
    const save = async () => {
      const { row } = form
      if (!row) return DataService.postRequest('addNotice', noticeBody(form, userIds))
      const now = formOfRow(await this.current(row))
      return DataService.postRequest('updateNotice', noticeBody(mergeChanges(now, formOfRow(row), form)))
    }
    return Boolean(await this.sendWrite(saveOf(form), save, { ...NOTICE_WRITE, beforeRequest: first }))
  }

  private async upload(file: File): Promise<string | undefined> {
    return getUploadedAddress(await this.acceptedReply('upload', uploadPublicFile(file), UPLOAD_REPORT))
  }
}
