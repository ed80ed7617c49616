import type { ComplaintComment } from '@/common/complaints/complaintRecord'
import { toCommentEntry } from '@/common/complaints/threadEntry'
import { isSameId } from '@/common/format/lookupMaps'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import type { CommentEntry } from '@/common/ui/CommentThread.vue'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { LoadedList } from '@/common/ui/lists/LoadedList'

const DEFAULT_PATHS = { list: 'comment', add: 'addComment' }
const STAFF_PATHS = { list: 'staff/comment', add: 'staff/addcomment' }

export class CommentsController extends Controller {
  readonly comments = this.addController(
    new LoadedList<ComplaintComment>(() => DataService.getRequest(this.paths.list + encodedPath`/${this.complaintId}`)),
  )
  remarks = ''
  imageComment?: string

  constructor(
    private readonly complaintId: number,
    /** `asStaff`: the person is the assigned staff member, who can't delete comments. */
    private readonly hooks: { updateCount?: (change: 1 | -1) => void; asStaff?: boolean },
  ) {
    super()
  }

  /** The service sends the newest comment first. Only that one can be deleted, and only by its author. */
  get entries() {
    return this.comments.rows.map((comment, index) => ({
      ...toCommentEntry(comment),
      deletable: !this.hooks.asStaff && index === 0 && isSameId(comment.created_by, getSignedInUser().id),
    }))
  }

  private get paths() {
    return this.hooks.asStaff ? STAFF_PATHS : DEFAULT_PATHS
  }

  override start(): void {
    void this.comments.load()
  }

  clearDraft(): void {
    this.remarks = ''
    this.imageComment = undefined
  }

  async addComment(): Promise<void> {
    if (!this.remarks.trim() || this.isPending('add')) return
    const comment = { file: this.imageComment, remarks: this.remarks.trim(), comp_id: this.complaintId }
    const isAdded = await this.sendWrite('add', () => DataService.postComplaintRequest(this.paths.add, comment), {
      successText: LANG.COMMENT_ADDED_SUCCESSFULLY,
      failureText: LANG.COMMENT_NOT_ADDED_PLEASE_TRY_AGAIN,
      place: 'snackbar',
    })
    if (isAdded) {
      this.clearDraft()
      this.hooks.updateCount?.(1)
    }
    await this.comments.reload()
  }

  async deleteComment({ id, text }: CommentEntry): Promise<void> {
    const lines = text ? [text] : []
    if (!(await openPrompt({ heading: LANG.DELETE_THIS_COMMENT, lines, okLabel: LANG.DELETE, isDangerous: true })))
      return
    const sendDeletion = () => DataService.postRequest('deletecomment', { id })
    if (!(await this.sendWrite(`delete ${id}`, sendDeletion, { isAccepted: hasNoError }))) return
    this.hooks.updateCount?.(-1)
    await this.comments.reload()
  }
}
