import { FileUpload, getUploadedFileAddress } from '@/common/files/FileUpload'
import { roundAmount, sumAmounts } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { hasNoError, getReplyMessage } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { askBeforeLeavingWhile } from '@/common/ui/dialogs/backStack'
import { popupMsg } from '@/common/ui/messages'
import { CommonPaymentController } from './entry/CommonPaymentController'
import { createPaymentChecks } from './entry/paymentChecks'
import { createInitialEntry } from './entry/paymentEntry'
import { applyValuesFromOtherScreen } from './entry/applyValuesFromOtherScreen'
import { paymentCustomRemarks } from './extras/customRemarks'

const MAX_TOTAL_KILOBYTES = 4 * 1024

/** The form for a new payment on the payments screen, with attachments and predefined remarks. */
export class NewPaymentController extends Controller {
  readonly entry: CommonPaymentController
  private readonly kilobytesByUrl = new Map<string, number>()

  constructor(onSaved: () => unknown) {
    super()
    this.entry = this.addController(
      new CommonPaymentController({
        createInitialEntry: () => ({ ...createInitialEntry(), fileUrls: [] }),
        // A payment can't be saved during an upload, because the file would be missing. If the form is cleared, the
        // upload is ignored, so that the next payment doesn't get the file.
        createChecks: (draft) => [...createPaymentChecks(draft), [this.isPending('upload'), LANG.UPLOADING]],
        clearAddPayment: () => this.cancelReadsAndTimers('upload'),
        onSaved,
      }),
    )
  }

  get fileUrls(): string[] {
    return this.entry.paymentObj.fileUrls ?? []
  }

  override start(): void {
    this.entry.start()
    this.onEnd(askBeforeLeavingWhile(() => this.fileUrls.length > 0))
    applyValuesFromOtherScreen(this.entry)
    void ignoreFailure(paymentCustomRemarks.load())
  }

  async setPaymentFiles(file: File): Promise<void> {
    const kilobytes = roundAmount(file.size / 1024)
    if (sumAmounts([kilobytes, ...this.fileUrls.map((url) => this.kilobytesByUrl.get(url))]) > MAX_TOTAL_KILOBYTES) {
      return popupMsg({ warning: LANG.TOTAL_SIZE_OF_FILE_SHOULD_BE_LESS_THAN_4_MB })
    }
    const uploadRequest = FileUpload.docRepoUpload(
      DataService.societyPath('publicupload'),
      file,
      file.name.split('.')[0]!,
      'PAYMENT-ATTACHMENT',
    )
    const reply = await this.getAcceptedReply('upload', uploadRequest, {
      isAccepted: (reply) => Boolean(getUploadedFileAddress(reply)),
      failureText: (reply) => (!hasNoError(reply) && getReplyMessage(reply)) || LANG.NOT_ACCEPTED,
      place: 'panel',
    })
    const url = reply && getUploadedFileAddress(reply)
    if (!url) return
    this.kilobytesByUrl.set(url, kilobytes)
    this.entry.paymentObj.fileUrls = [...this.fileUrls, url]
  }

  removeFile(removedUrl: string): void {
    this.entry.paymentObj.fileUrls = this.fileUrls.filter((url) => url !== removedUrl)
  }
}
