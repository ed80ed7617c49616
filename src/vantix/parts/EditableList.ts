import { findCurrentVersion } from '@/common/http/currentVersion'
import { containsList, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { isSavedReply } from '../frame/askAndSave'
import type { WithUuid } from '../records/node'
import { RecordEditor } from '../viewer/RecordEditor'

interface RowRequests<Row> {
  requestRows: () => Promise<ApiReply<Row[]>>
  updateRow: (row: Row) => Promise<ApiReply>
  deleteRow: (row: Row) => Promise<ApiReply>
}

/** A short list whose rows can be edited. The newest row is the first. Each changed field is saved on its own. */
export class EditableList<Row extends WithUuid> extends Controller {
  rows?: RecordEditor<Row>[]
  reason?: string

  constructor(private readonly requests: RowRequests<Row>) {
    super()
  }

  async load(): Promise<void> {
    this.reason = undefined
    const outcome = await this.getReplyOrFailureReason('rows', this.requests.requestRows(), containsList)
    this.reason = outcome?.reason
    if (outcome?.reply) this.rows = outcome.reply.data?.map(this.getUpdatedEditor) ?? []
  }

  override reloadShownData(): void {
    void this.load()
  }

  async addRow(request: () => Promise<ApiReply<Row>>): Promise<RecordEditor<Row> | undefined> {
    const row = (await this.sendWrite('add', request, { isAccepted: isSavedReply }))?.data
    if (!row) return undefined
    if (this.rows) this.rows.unshift(this.createEditor(row))
    else await this.load()
    return this.rows?.find(({ record }) => record.uuid === row.uuid) ?? this.createEditor(row)
  }

  async deleteRow({ record }: RecordEditor<Row>): Promise<void> {
    if (!(await this.sendWrite(record.uuid, () => this.requests.deleteRow(record), { isAccepted: isSavedReply })))
      return
    this.rows = this.rows?.filter((row) => row.record.uuid !== record.uuid)
  }

  /** The rows with edits that the service refused. The edits are still shown. */
  get unsavedRows(): RecordEditor<Row>[] {
    return this.rows?.filter((row) => !row.loading && row.unsavedKeys.length) ?? []
  }

  saveUnsavedRows(): void {
    for (const row of this.unsavedRows) void row.save()
  }

  /** Reuses the editor of a row that was loaded again, because the editor may contain unsaved edits. */
  private getUpdatedEditor(row: Row): RecordEditor<Row> {
    const editor = this.rows?.find(({ record }) => record.uuid === row.uuid) ?? this.createEditor(row)
    editor.setRecordAndKeepEdits(row)
    return editor
  }

  private createEditor(row: Row): RecordEditor<Row> {
    const editor: RecordEditor<Row> = new RecordEditor(
      row,
      (change) => this.requests.updateRow({ ...editor.record, ...change }),
      undefined,
      (record) => findCurrentVersion(record, this.requests.requestRows()),
    )
    return editor
  }
}
