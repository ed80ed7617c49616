import { findCurrentVersion } from '@/common/http/current'
import { containsList, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { isSavedReply } from '../frame/askAndStore'
import type { ByUuid } from '../records/node'
import { RecordEditor } from '../viewer/RecordEditor'

interface RowCalls<Row> {
  read: () => Promise<ApiReply<Row[]>>
  /** Both take the whole record. */
  update: (row: Row) => Promise<ApiReply>
  remove: (row: Row) => Promise<ApiReply>
}

/** A short list, newest first, whose rows are saved field by field. */
export class EditedRows<Row extends ByUuid> extends Controller {
  /** Undefined until they have arrived. */
  value?: RecordEditor<Row>[]
  reason?: string

  constructor(private readonly calls: RowCalls<Row>) {
    super()
  }

  async load(): Promise<void> {
    this.reason = undefined
    const outcome = await this.replyOrReason('rows', this.calls.read(), containsList)
    this.reason = outcome?.reason
    if (outcome?.reply) this.value = outcome.reply.data?.map(this.renewed) ?? []
  }

  override reloadShownData(): void {
    void this.load()
  }

  /** Stores a new row. Undefined: it was refused. */
  async add(request: () => Promise<ApiReply<Row>>): Promise<RecordEditor<Row> | undefined> {
    const row = (await this.sendWrite('add', request, { isAccepted: isSavedReply }))?.data
    if (!row) return undefined
    if (this.value) this.value.unshift(this.editorOf(row))
    else await this.load()
    return this.value?.find(({ record }) => record.uuid === row.uuid) ?? this.editorOf(row)
  }

  async remove({ record }: RecordEditor<Row>): Promise<void> {
    if (!(await this.sendWrite(record.uuid, () => this.calls.remove(record), { isAccepted: isSavedReply }))) return
    this.value = this.value?.filter((row) => row.record.uuid !== record.uuid)
  }

  /** What was refused, and is on screen all the same. */
  get unsaved(): RecordEditor<Row>[] {
    return this.value?.filter((row) => !row.loading && row.unsavedKeys.length) ?? []
  }

  saveAgain(): void {
    for (const row of this.unsaved) void row.save()
  }

  /** What was entered and refused stays. */
  private renewed(row: Row): RecordEditor<Row> {
    const editor = this.value?.find(({ record }) => record.uuid === row.uuid) ?? this.editorOf(row)
    editor.load(row)
    return editor
  }

  private editorOf(row: Row): RecordEditor<Row> {
    const editor: RecordEditor<Row> = new RecordEditor(
      row,
      (change) => this.calls.update({ ...editor.record, ...change }),
      undefined,
      (now) => findCurrentVersion(now, this.calls.read()),
    )
    return editor
  }
}
