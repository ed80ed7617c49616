import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { Pages } from '@/common/ui/lists/Pages'
import { CommentService, type CommentQuery } from '../api/CommentService'
import type { CommentTag, PPMComment } from '../records/comment'
import { parseStoredList, type StoredList } from '../records/node'

export interface CommentsProps {
  /** The uuid of the record that the thread belongs to. */
  refUuid: string
  /** The type of that record: "WO" (work order), "PM" (maintenance plan), "ASSET" … */
  type: string
}

export interface CommentDraft {
  comment: string
  attachments: StoredList<string>
}

const createEmptyDraft = (): CommentDraft => ({ comment: '', attachments: [] })

export const hasContent = ({ comment, attachments }: CommentDraft) =>
  Boolean(comment.trim() || parseStoredList(attachments).length)

export class CommentsController extends Controller {
  /** Which entries are shown: comments ("C"), the history ("H"), or both if this is empty. */
  tag: CommentTag | '' = 'C'
  order: 'asc' | 'desc' = 'desc'
  draft = createEmptyDraft()
  /**
   * The `key` of the input for a new comment. Each new comment gets a new input, so that a late upload for the previous
   * comment isn't added to the new one.
   */
  draftNumber = 0
  edits: Record<number, CommentDraft> = {}
  readonly pages = this.addController(
    new Pages<PPMComment, CommentQuery>(
      (query, page_no, per_page) => CommentService.get({ ...query, page_no, per_page }),
      { size: 5, append: true, key: ({ id }) => id },
    ),
  )
  /** A comment was added or deleted, so the next page would repeat or skip one. The list must be loaded again. */
  private havePagesShifted = false

  constructor(private readonly props: CommentsProps) {
    super()
  }

  override start(): void {
    void this.getComments()
  }

  getComments(): Promise<void> {
    this.havePagesShifted = false
    const { refUuid, type } = this.props
    return this.pages.search({ ref_uuid: refUuid, type, order: this.order, tag: this.tag })
  }

  loadMore(): Promise<void> {
    return this.havePagesShifted ? this.getComments() : this.pages.showMore()
  }

  filterByTag(tag: CommentTag | ''): Promise<void> {
    this.tag = tag
    return this.getComments()
  }

  reverseOrder(): Promise<void> {
    this.order = this.order === 'desc' ? 'asc' : 'desc'
    return this.getComments()
  }

  async create(): Promise<void> {
    if (!hasContent(this.draft)) return
    const { refUuid, type } = this.props
    const reply = await this.sendWrite('create', () =>
      CommentService.create({ ref_uuid: refUuid, type, tag: 'C', ...toCommentFields(this.draft) }),
    )
    if (!reply) return
    this.cancel()
    this.havePagesShifted = true
    if (!reply.data || this.tag === 'H') return
    const others = this.getOtherComments(reply.data.id)
    this.pages.rows = this.order === 'desc' ? [reply.data, ...others] : [...others, reply.data]
  }

  edit({ id, comment, data }: PPMComment): void {
    this.edits[id] = { comment: comment ?? '', attachments: [...parseStoredList(data?.attachments)] }
  }

  async update(id: number): Promise<void> {
    const edit = this.edits[id]
    if (!edit || !hasContent(edit)) return
    const change = { id, ...toCommentFields(edit) }
    const reply = await this.sendWrite(`update ${id}`, () => CommentService.update(change), { isRepeatable: true })
    if (!reply) return
    this.pages.rows = this.pages.rows.map((row) => (row.id === id ? { ...row, ...change, ...reply.data } : row))
    this.cancel(id)
  }

  /** Stops editing the comment with this id. Without an id, empties the new comment. */
  cancel(id?: number): void {
    if (id !== undefined) return void delete this.edits[id]
    this.draft = createEmptyDraft()
    this.draftNumber++
  }

  async delete({ id, comment }: PPMComment): Promise<void> {
    if (
      !(await openPrompt({
        heading: LANG.DELETE_COMMENT,
        lines: comment ? [comment] : [],
        okLabel: LANG.DELETE,
        isDangerous: true,
      }))
    )
      return
    if (!(await this.sendWrite(`delete ${id}`, () => CommentService.delete({ id })))) return
    this.pages.rows = this.getOtherComments(id)
    this.havePagesShifted = true
    if (!this.pages.rows.length && this.pages.hasMore) await this.getComments()
  }

  private getOtherComments(id: number): PPMComment[] {
    return this.pages.rows.filter((row) => row.id !== id)
  }
}

const toCommentFields = ({ comment, attachments }: CommentDraft) => ({ comment, data: { attachments } })
