import { Controller } from '@/common/screen/Controller'
import { removeOldErrorsAndHints } from '@/common/toast'
import { closeViewOnBack, hasUnsavedChanges, getVisibleViews, confirmLeaving } from '@/common/ui/dialogs/backStack'
import type { Pages } from '@/common/ui/lists/Pages'
import type { WholeList } from '@/common/ui/lists/WholeList'
import type { WithUuid } from '../records/node'

/** The source of the rows: `Pages` that append each new page to the loaded ones, or a `WholeList`. */
export type RowSource<Row> = WholeList<Row> | Pick<Pages<Row>, PagesKeys>

type PagesKeys = 'rows' | 'loading' | 'failed' | 'reason' | 'hasMore' | 'showMore' | 'countRemovedRow'

/**
 * The base of a screen with a list and a viewer for the open record. `ListBesideViewer` renders it. Back closes the
 * viewer. The browser's history stores which record is open, so that it is still open after a reload.
 */
export abstract class RecordList<Row, T extends WithUuid> extends Controller {
  abstract readonly pages: RowSource<Row>
  openRecordUuid: string | undefined = history.state?.openRecord
  /** Unlike `openRecordUuid`, this is kept when the viewer is closed. */
  private lastOpenedUuid = this.openRecordUuid
  /** The open record. Its viewer stays open even if a reload no longer returns its row. */
  private recordWhenOpened?: T

  /** Returns the record that a row contains. In some lists, the row itself is the record. */
  abstract getRecord(row: Row): T

  get openRow(): Row | undefined {
    return this.findRow(this.openRecordUuid)
  }

  get openRecord(): T | undefined {
    return this.openRow ? this.getRecord(this.openRow) : this.recordWhenOpened
  }

  override start(): void {
    this.onEnd(closeViewOnBack(() => this.openRecord?.uuid, this.close, { isInactive: () => this.isInactive }))
  }

  async open(record: T): Promise<void> {
    const visibleViews = getVisibleViews()
    if (record.uuid !== this.openRecordUuid && hasUnsavedChanges(visibleViews) && !(await confirmLeaving(visibleViews)))
      return
    this.setOpenRecord(record)
  }

  /** Loads a record and opens it, unless the person has opened another record or a dialog meanwhile. */
  protected async loadAndOpenRecord(loadRecord: () => Promise<T | undefined>): Promise<void> {
    const topView = getVisibleViews().at(-1)
    const record = await loadRecord()
    if (record && topView === getVisibleViews().at(-1)) await this.open(record)
  }

  close(): void {
    this.setOpenRecord(undefined)
  }

  /** Call this when the person searches the list. Closes the open record, unless it has unsaved changes. */
  protected closeIfUnchanged(): void {
    if (!hasUnsavedChanges(getVisibleViews())) this.close()
  }

  private setOpenRecord(record: T | undefined): void {
    // Removes the old messages, because they are about the previous record.
    if (record && this.lastOpenedUuid && record.uuid !== this.lastOpenedUuid) removeOldErrorsAndHints()
    this.lastOpenedUuid = record?.uuid ?? this.lastOpenedUuid
    history.replaceState({ ...history.state, openRecord: record?.uuid }, '')
    this.openRecordUuid = record?.uuid
    this.recordWhenOpened = record
  }

  /** Updates the row of a saved record. The viewer may already show another record. */
  updateListedRecord(record: T): void {
    const row = this.findRow(record.uuid)
    if (!row) return
    const listedRecord = this.getRecord(row)
    for (const key in listedRecord) if (!(key in record)) delete listedRecord[key]
    Object.assign(listedRecord, record)
  }

  closeAndRemoveFromList({ uuid }: WithUuid): void {
    if (this.openRecordUuid === uuid) this.close()
    const { pages } = this
    const isOtherRecord = (row: Row) => this.getRecord(row).uuid !== uuid
    if (!('countRemovedRow' in pages)) return void (pages.allRows = pages.allRows.filter(isOtherRecord))
    pages.rows = pages.rows.filter(isOtherRecord)
    pages.countRemovedRow()
  }

  /** Whether the list is in a tab that is not selected. The Back button then doesn't close the open record. */
  protected get isInactive(): boolean {
    return false
  }

  /** All loaded rows, including those that a search hides. A subclass with a tree adds the nested rows. */
  protected get loadedRows(): Row[] {
    return 'countRemovedRow' in this.pages ? this.pages.rows : this.pages.allRows
  }

  protected findRow(uuid: string | undefined): Row | undefined {
    return uuid ? this.loadedRows.find((row) => this.getRecord(row).uuid === uuid) : undefined
  }
}
