import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { hasNoError, UserFacingError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { openPrompt } from '@/common/ui/dialogs/ask'
import type { FileRules } from '@/common/ui/files/fileRules'
import { validateForm } from '@/common/ui/inputs/checks'
import { RecipientsController } from '../recipients/RecipientsController'
import {
  uploadPublicFile,
  getNameWithoutExtension,
  UPLOAD_OPTIONS,
  getUploadedFileAddress,
} from '@/common/files/publicUpload'
import {
  toNoticeForm,
  isForChosenRecipients,
  createNoticeForm,
  createNoticeBody,
  createNoticeChecks,
  type NoticeForm,
} from './noticeForm'
import type { NoticeRow } from './noticeRecord'

export const ATTACHMENT_RULES: FileRules = {
  extensions: ['png', 'jpeg', 'jpg', 'pdf', 'xls', 'xlsx', 'zip', 'txt', 'doc', 'docx'],
  wrongTypeText: LANG.PLEASE_SELECT_PDF_JPEG_FILE,
}
export const VIDEO_RULES: FileRules = { extensions: ['mp4'], wrongTypeText: LANG.PLEASE_SELECT_MP4_FILE }

export const NOTICE_WRITE_OPTIONS = {
  isAccepted: hasNoError,
  fallbackText: LANG.GETTING_SOME_ISSUES_PLEASE_RELOAD_THE_PAGE,
}

export const deleteStoredVideo = (url: string) => ignoreFailure(DataService.postRequest('deleteVideo', { url }))

export const confirmErasing = (question: string) =>
  openPrompt({ heading: LANG.TITLE_WAR, lines: [question], isDangerous: true })

/** The name of the pending request. It differs for each notice, so that several can be saved at the same time. */
const getSaveActionId = ({ row, subject }: NoticeForm) => `save ${row?.id ?? subject}`

/** The form for a notice. Files are uploaded as soon as they are chosen, and the notice contains their addresses. */
export class ComposerController extends Controller {
  noticeObj = createNoticeForm('NOTICE')
  readonly recipients = this.addController(new RecipientsController())

  constructor(
    /** Loads the current version of a notice, because a colleague may have changed it since the list was loaded. */
    private readonly loadCurrentNotice: (row: NoticeRow) => Promise<NoticeRow>,
  ) {
    super()
  }

  /** While this is true, the form is locked. It closes after the notice is saved, so new input would be lost. */
  get isSaving(): boolean {
    return this.isPending(getSaveActionId(this.noticeObj))
  }

  get uploadedFiles(): string[] {
    return [...this.noticeObj.keptFiles, ...this.noticeObj.fileUrl]
  }

  /** A notice can't be saved while a file is being uploaded. Otherwise it would be published without that file. */
  get isUploading(): boolean {
    return this.isPending('upload')
  }

  /** Whether the video was uploaded in this form. No stored notice uses it yet, so it can be deleted. */
  get hasNewVideo(): boolean {
    return this.noticeObj.videoName !== undefined
  }

  startEditing(form: NoticeForm): void {
    this.cancelReadsAndTimers('upload')
    this.noticeObj = form
    this.recipients.clearSelection()
  }

  reset(): void {
    this.startEditing(createNoticeForm(this.noticeObj.category, this.noticeObj.isInformation))
  }

  updateForm(form: NoticeForm): void {
    if (form.by !== this.noticeObj.by) this.recipients.clearSelection()
    this.noticeObj = form
  }

  async setFiles(file: File): Promise<void> {
    const url = await this.upload(file)
    if (url) this.noticeObj.fileUrl.push(url)
  }

  removeImage(address: string): void {
    const { keptFiles, fileUrl } = this.noticeObj
    const withoutAddress = (urls: string[]) => urls.filter((url) => url !== address)
    Object.assign(this.noticeObj, { keptFiles: withoutAddress(keptFiles), fileUrl: withoutAddress(fileUrl) })
  }

  async addVideo(file: File): Promise<void> {
    const url = await this.upload(file)
    if (url) Object.assign(this.noticeObj, { video_urls: [url], videoName: getNameWithoutExtension(file) })
  }

  /** A stored notice's video isn't deleted here, because the person may still cancel the change. */
  async deleteVideo(): Promise<void> {
    const unusedVideo = this.hasNewVideo && this.noticeObj.video_urls[0]
    Object.assign(this.noticeObj, { video_urls: [], videoName: undefined })
    if (unusedVideo) await deleteStoredVideo(unusedVideo)
  }

  /** A notice has either files or a video. Choosing one removes the other. */
  async checkAndEmptyFile(mode: NoticeForm['mode']): Promise<void> {
    const { video_urls, notice } = this.noticeObj
    if (mode === this.noticeObj.mode) return
    const [losesInput, question, clearedFields] =
      mode === 'FILE'
        ? [
            video_urls.length,
            LANG.DO_YOU_REALLY_WANT_SWITCH_TO_FILE_ALL_YOUR_DATA_WILL_ERASE,
            { video_urls: [], videoName: undefined },
          ]
        : [this.uploadedFiles.length || notice, LANG.DO_YPU_REALLY_WANT_TO_VIDEO, { keptFiles: [], fileUrl: [] }]
    if (losesInput && !(await confirmErasing(question))) return
    this.cancelReadsAndTimers('upload')
    Object.assign(this.noticeObj, clearedFields, { mode })
  }

  async addNotice(): Promise<boolean> {
    const { noticeObj: form, recipients } = this
    const hasRecipients = recipients.recipientCount + recipients.selection.groups.length > 0
    if (this.isUploading || !validateForm(createNoticeChecks(form, hasRecipients))) return false

    let userIds: number[] = []
    const loadRecipients = async () => {
      if (!isForChosenRecipients(form)) return
      userIds = await recipients.loadUserIds()
      // Without recipients, the service would send the notice to the whole site.
      if (!userIds.length) throw new UserFacingError(LANG.PLEASE_SELECT_A_VALID_RECEIPENT_NOTICE)
    }
    const saveNotice = async () => {
      const { row } = form
      if (!row) return DataService.postRequest('addNotice', createNoticeBody(form, userIds))
      const currentForm = toNoticeForm(await this.loadCurrentNotice(row))
      return DataService.postRequest(
        'updateNotice',
        createNoticeBody(mergeChanges(currentForm, toNoticeForm(row), form)),
      )
    }
    return Boolean(
      await this.sendWrite(getSaveActionId(form), saveNotice, {
        ...NOTICE_WRITE_OPTIONS,
        beforeRequest: loadRecipients,
      }),
    )
  }

  private async upload(file: File): Promise<string | undefined> {
    return getUploadedFileAddress(await this.getAcceptedReply('upload', uploadPublicFile(file), UPLOAD_OPTIONS))
  }
}
