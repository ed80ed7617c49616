import { Controller } from '@/common/screen/Controller'
import { removeOldToasts } from '@/common/toast'
import { closeOnBack, hasUnsavedChanges, getActiveLayers, confirmLeaving } from '@/common/ui/dialogs/backStack'
import type { Pages } from '@/common/ui/lists/Pages'
import type { WholeList } from '@/common/ui/lists/WholeList'
import type { ByUuid } from '../records/node'

/** `Pages` that append, or a `WholeList`. */
export type RowSource<Row> = WholeList<Row> | Pick<Pages<Row>, Scrolled>

type Scrolled = 'rows' | 'loading' | 'failed' | 'reason' | 'hasMore' | 'showMore' | 'noteRemovedRow'

/**
 * The base of a screen that shows a list beside the viewer of one of its records; `ListBesideViewer` draws it.
 * Back closes the viewer, and the browser's history keeps which one is open, so that a reload returns to it.
 */
export abstract class RecordList<Row, T extends ByUuid> extends Controller {
  abstract readonly pages: RowSource<Row>
  openUuid: string | undefined = history.state?.openRecord
  /** Stays as its viewer is closed. */
  private lastUuid = this.openUuid
  /** Keeps the viewer open when a reload no longer brings its row. */
  private picked?: T

  /** A row may be the record itself, or hold it beside its neighbours. */
  abstract getRecord(row: Row): T

  get openRow(): Row | undefined {
    return this.findRow(this.openUuid)
  }

  get openRecord(): T | undefined {
    return this.openRow ? this.getRecord(this.openRow) : this.picked
  }

  override start(): void {
    this.onEnd(closeOnBack(() => this.openRecord?.uuid, this.close, { isBehind: () => this.isBehind }))
  }

  /** Asks first when something was typed into the viewer that this would replace. */
  async open(record: T): Promise<void> {
    const inFront = getActiveLayers()
    if (record.uuid !== this.openUuid && hasUnsavedChanges(inFront) && !(await confirmLeaving(inFront))) return
    this.showRecord(record)
  }

  /** Opens what `work` brings, unless the person has turned to another record or opened a dialog by then. */
  protected async openLoadedRecord(work: () => Promise<T | undefined>): Promise<void> {
    const inFront = getActiveLayers().at(-1)
    const record = await work()
    if (record && inFront === getActiveLayers().at(-1)) await this.open(record)
  }

  close(): void {
    this.showRecord(undefined)
  }

  /** For a new search. An open record stays while something is typed into it. */
  protected closeIfUnchanged(): void {
    if (!hasUnsavedChanges(getActiveLayers())) this.close()
  }

  private showRecord(record: T | undefined): void {
    // What was said about the last one, which a phone closes before the next is opened.
    if (record && this.lastUuid && record.uuid !== this.lastUuid) removeOldToasts()
    this.lastUuid = record?.uuid ?? this.lastUuid
    history.replaceState({ ...history.state, openRecord: record?.uuid }, '')
    this.openUuid = record?.uuid
    this.picked = record
  }

  /** The record as the service now has it. The viewer may have moved on by the time a save is answered. */
  onSaved(record: T): void {
    const row = this.findRow(record.uuid)
    if (!row) return
    const held = this.getRecord(row)
    for (const key in held) if (!(key in record)) delete held[key]
    Object.assign(held, record)
  }

  onDeleted({ uuid }: ByUuid): void {
    if (this.openUuid === uuid) this.close()
    const { pages } = this
    const stays = (row: Row) => this.getRecord(row).uuid !== uuid
    if (!('noteRemovedRow' in pages)) return void (pages.allRows = pages.allRows.filter(stays))
    pages.rows = pages.rows.filter(stays)
    pages.noteRemovedRow()
  }

  /** The screen lies in a tab that is not in front, so Back passes it by. */
  protected get isBehind(): boolean {
    return false
  }

  /** Also those that a search hides. A tree adds its inner rows. */
  protected get loadedRows(): Row[] {
    return 'noteRemovedRow' in this.pages ? this.pages.rows : this.pages.allRows
  }

  protected findRow(uuid: string | undefined): Row | undefined {
    return uuid ? this.loadedRows.find((row) => this.getRecord(row).uuid === uuid) : undefined
  }
}
