import { findCurrentVersion } from '@/common/http/currentVersion'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { undefinedToNull } from '@/common/society/jsonFields'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { Table } from '@/common/ui/lists/Table'
import { WholeList } from '@/common/ui/lists/WholeList'
import { SequenceService, type Sequence } from '../api/SequenceService'
import { isSupportStaff } from '../frame/isSupportStaff'
import type { SequenceKind } from '../records/stock'

const DOCUMENT_LABELS: Record<SequenceKind, string> = {
  RECEIVE_STOCK: LANG.RECEIVE_STOCK,
  ISSUE_STOCK: LANG.ISSUE_STOCK,
  TRANSFER_STOCK: LANG.TRANSFER_STOCK,
  ADJUST_STOCK: LANG.ADJUST_STOCK,
  RETURN_STOCK: LANG.RETURN_ITEMS,
  PURCHASE_ORDER: LANG.PURCHASE_ORDER,
  PURCHASE_REQUEST: LANG.PURCHASE_REQUEST,
}

/** Returns the type of document or the item category that the sequence is for. */
export const getSequenceLabel = ({ type }: Sequence) => DOCUMENT_LABELS[type as SequenceKind] ?? type

/** The site's number sequences. Each type of document and each item category has one. */
export class SequenceConfigController extends Controller {
  readonly sequences = this.addController(new WholeList(() => SequenceService.getSequence()))
  readonly table = new Table(() => this.sequences.allRows, { pageSize: Infinity })

  override start(): void {
    void this.sequences.reload()
  }

  async openEditDialog(row: Sequence): Promise<void> {
    await openPrompt({
      heading: getSequenceLabel(row),
      fields: {
        sequence: { type: 'number', label: LANG.SEQUENCE, initialValue: row.sequence, disabled: !isSupportStaff() },
        initial: { type: 'text', label: LANG.INITIAL, initialValue: row.initial },
        size: { type: 'number', label: LANG.SIZE, initialValue: row.size },
      },
      okLabel: LANG.SAVE,
      onSave: (form) => this.updateSequence(row, form),
    })
  }

  /** New documents increase the stored number, so the shown number is only sent if the person changed it. */
  private async updateSequence(row: Sequence, form: Omit<Sequence, 'site_id' | 'type'>) {
    const { sequence, ...settings } = form
    const isNumberChanged = isSupportStaff() && sequence !== undefined && sequence !== Number(row.sequence)
    const mergeAndSaveSequence = async () => {
      const currentSequence = await findCurrentVersion(row, SequenceService.getSequence(), ({ type }) => type)
      const { sequence: loadedSequence, ...changed } = mergeChanges(currentSequence, row, {
        ...row,
        ...undefinedToNull(settings),
      })
      return SequenceService.updateSequence({ ...changed, ...(isNumberChanged && { sequence }) })
    }
    const reply = await this.sendWrite(`save ${row.type}`, mergeAndSaveSequence)
    if (reply) void this.sequences.reload()
    return Boolean(reply)
  }
}
