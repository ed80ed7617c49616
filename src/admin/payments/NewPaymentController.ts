import { FileUpload, getUploadedAddress } from '@/common/files/FileUpload'
import { roundAmount, sumAmounts } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/quietly'
import { isNoError, getReplyMessage } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { askBeforeLeavingWhile } from '@/common/ui/dialogs/backStack'
import { popupMsg } from '@/common/ui/messages'
import { CommonPaymentController } from './entry/CommonPaymentController'
import { paymentChecks } from './entry/paymentChecks'
import { newEntry } from './entry/paymentEntry'
import { takeHandOvers } from './entry/takeHandOvers'
import { paymentCustomRemarks } from './extras/customRemarks'

const MOST_KILOBYTES = 4 * 1024

/** Payment entry as the console has it: with attachments and ready-made remarks. */
export class NewPaymentController extends Controller {
  readonly entry: CommonPaymentController
  /** In KB, by address. */
  private readonly sizes = new Map<string, number>()

  constructor(saved: () => unknown) {
    super()
    this.entry = this.addController(
      new CommonPaymentController({
        newEntry: () => ({ ...newEntry(), fileUrls: [] }),
        // A file that is still on its way would miss this entry, and must not land on the next.
        checks: (draft) => [...paymentChecks(draft), [this.isPending('upload'), LANG.UPLOADING]],
        clearAddPayment: () => this.cancelPending('upload'),
        saved,
      }),
    )
  }

  get fileUrls(): string[] {
    return this.entry.paymentObj.fileUrls ?? []
  }

  override start(): void {
    this.entry.start()
    this.onEnd(askBeforeLeavingWhile(() => this.fileUrls.length > 0))
    takeHandOvers(this.entry)
    void ignoreFailure(paymentCustomRemarks.load())
  }

  async setPaymentFiles(file: File): Promise<void> {
    const size = roundAmount(file.size / 1024)
    if (sumAmounts([size, ...this.fileUrls.map((url) => this.sizes.get(url))]) > MOST_KILOBYTES) {
      return popupMsg({ warning: LANG.TOTAL_SIZE_OF_FILE_SHOULD_BE_LESS_THAN_4_MB })
    }
    const upload = FileUpload.docRepoUpload(
      DataService.societyPath('publicupload'),
      file,
      file.name.split('.')[0]!,
      'PAYMENT-ATTACHMENT',
    )
    const reply = await this.acceptedReply('upload', upload, {
      isAccepted: (reply) => Boolean(getUploadedAddress(reply)),
      failureText: (reply) => (!isNoError(reply) && getReplyMessage(reply)) || LANG.NOT_ACCEPTED,
      place: 'panel',
    })
    const url = reply && getUploadedAddress(reply)
    if (!url) return
    this.sizes.set(url, size)
    this.entry.paymentObj.fileUrls = [...this.fileUrls, url]
  }

  remove(address: string): void {
    this.entry.paymentObj.fileUrls = this.fileUrls.filter((url) => url !== address)
  }
}
