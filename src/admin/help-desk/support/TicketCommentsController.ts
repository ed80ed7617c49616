import type { ComplaintComment } from '@/common/complaints/complaintRecord'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { toast } from '@/common/toast'
import { isPhotoTooLarge } from '@/common/ui/files/photos'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { addImageAndData } from './ticket'

export class TicketCommentsController extends Controller {
  readonly comments = this.addController(
    new LoadedList<ComplaintComment>(() => DataService.getRequest(encodedPath`support/comment/${this.ticketId}`)),
  )
  remarks = ''
  imageComment?: File

  constructor(private readonly ticketId: number) {
    super()
  }

  override start(): void {
    void this.comments.load()
  }

  setImageIfValid(image: File): void {
    if (!image.type.includes('image')) toast('error', LANG.PLEASE_SELECT_THE_VALID_IMAGE_FILE)
    else if (isPhotoTooLarge(image)) toast('error', LANG.IMAGE_SIZE_MUST_BE_LESS_THAN_4MB)
    else this.imageComment = image
  }

  async addComment(): Promise<void> {
    const comment = { remarks: this.remarks.trim(), comp_id: this.ticketId }
    if (!comment.remarks) return
    const isAdded = await this.sendWrite(
      'add',
      () => addImageAndData(this.imageComment, 'support/addComment', comment),
      {
        successText: LANG.COMMENT_ADDED_SUCCESSFULLY,
        failureText: LANG.COMMENT_NOT_ADDED_PLEASE_TRY_AGAIN,
        place: 'snackbar',
      },
    )
    if (!isAdded) return
    this.remarks = ''
    this.imageComment = undefined
    await this.comments.reload()
  }
}
