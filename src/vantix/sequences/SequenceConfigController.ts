import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { withEmptied } from '@/common/society/jsonFields'
import { ask } from '@/common/ui/dialogs/ask'
import { Table } from '@/common/ui/lists/Table'
import { WholeList } from '@/common/ui/lists/WholeList'
import { SequenceService, type Sequence } from '../api/SequenceService'
import { isBackOffice } from '../frame/isBackOffice'
import type { SequenceKind } from '../records/stock'

const DOCUMENTS: Record<SequenceKind, string> = {
  RECEIVE_STOCK: LANG.RECEIVE_STOCK,
  ISSUE_STOCK: LANG.ISSUE_STOCK,
  TRANSFER_STOCK: LANG.TRANSFER_STOCK,
  ADJUST_STOCK: LANG.ADJUST_STOCK,
  RETURN_STOCK: LANG.RETURN_ITEMS,
  PURCHASE_ORDER: LANG.PURCHASE_ORDER,
  PURCHASE_REQUEST: LANG.PURCHASE_REQUEST,
}

/** What a sequence numbers. That of an item category goes by the category's name. */
export const numbered = ({ type }: Sequence) => DOCUMENTS[type as SequenceKind] ?? type

/** How the site numbers each type of document. */
export class SequenceConfigController extends Controller {
  readonly sequences = this.has(new WholeList(() => SequenceService.getSequence()))
  readonly table = new Table(() => this.sequences.all, { count: Infinity })

  override start(): void {
    void this.sequences.reload()
  }

  async edit(row: Sequence): Promise<void> {
    await ask({
      heading: numbered(row),
      fields: {
        sequence: { type: 'number', label: LANG.SEQUENCE, value: row.sequence, disabled: !isBackOffice() },
        initial: { type: 'text', label: LANG.INITIAL, value: row.initial },
        size: { type: 'number', label: LANG.SIZE, value: row.size },
      },
      ok: LANG.SAVE,
      save: (form) => this.updateSequence(row, form),
    })
  }

  /** The current number goes along only when it was changed: the one that was read may be out of date by now. */
  private async updateSequence({ sequence: read, ...row }: Sequence, form: Omit<Sequence, 'site_id' | 'type'>) {
    const { sequence, ...settings } = form
    const isMoved = isBackOffice() && sequence !== undefined && sequence !== Number(read)
    const body = { ...row, ...withEmptied(settings), ...(isMoved && { sequence }) }
    const reply = await this.send('save', () => SequenceService.updateSequence(body))
    if (reply) void this.sequences.reload()
    return Boolean(reply)
  }
}
