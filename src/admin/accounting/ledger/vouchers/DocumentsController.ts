import { createUploadName } from '@/common/files/fileNames'
import { FileUpload, getUploadedFileAddress, type UploadReply } from '@/common/files/FileUpload'
import { parseJsonList } from '@/common/format/parseJson'
import { DataService } from '@/common/http/DataService'
import { hasNoError, getReplyMessage } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { popupMsg } from '@/common/ui/messages'
import type { Documents } from './voucher'

const MAX_FILE_MB = 4

/** The files of a voucher's form. They are uploaded immediately, but belong to the voucher only after it is saved. */
export class DocumentsController extends Controller {
  documents: Documents | null = null
  private readonly pendingUploads = new Set<Promise<string | undefined>>()

  async uploadFile(file: File, kind: string): Promise<void> {
    if (!FileUpload.validateFileSize(file, MAX_FILE_MB)) {
      return popupMsg({ warning: LANG.TOTAL_SIZE_OF_FILE_SHOULD_BE_LESS_THAN_4_MB })
    }
    const upload = this.uploadAndGetAddress(file, kind)
    this.pendingUploads.add(upload)
    const address = await upload
    // If the form was cleared during the upload, it now contains another voucher, so the file is ignored.
    if (!this.pendingUploads.delete(upload) || !address) return
    this.documents = { ...this.documents, [kind]: [...this.getFileAddresses(kind), address] }
  }

  /** Call this before a save. It waits for the pending uploads, and returns false if one of them fails. */
  async waitForUploads(): Promise<boolean> {
    return (await Promise.all(this.pendingUploads)).every(Boolean)
  }

  clear(): void {
    this.pendingUploads.clear()
    this.documents = null
  }

  removeFile(address: string, kind: string): void {
    const index = this.getFileAddresses(kind).indexOf(address)
    // The lists are replaced and not changed in place, because they may belong to a stored voucher. That voucher must
    // keep its files until the form is saved.
    if (index >= 0)
      this.documents = {
        ...this.documents,
        [kind]: this.getFileAddresses(kind).filter((_, otherIndex) => otherIndex !== index),
      }
  }

  getFileAddresses(kind: string): string[] {
    return parseJsonList(this.documents?.[kind])
  }

  private async uploadAndGetAddress(file: File, kind: string): Promise<string | undefined> {
    const upload = () =>
      FileUpload.docRepoUpload(DataService.societyPath('publicupload'), file, createUploadName(file), 'ACCOUNT')
    const reply = await this.sendWrite<UploadReply>(`upload ${kind}`, upload, {
      isAccepted: (reply) => Boolean(getUploadedFileAddress(reply)),
      successText: false,
      failureText: (reply) => (!hasNoError(reply) && getReplyMessage(reply)) || LANG.NOT_ACCEPTED,
    })
    return getUploadedFileAddress(reply)
  }
}
