import { visitorService } from '@/admin/services/visitorService'
import { requireUnchanged, findCurrentVersion } from '@/common/http/currentVersion'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import type { FormType } from '../customForm'

export interface Purpose {
  id: number
  /** The name that people see. */
  key: string
  /** The purpose's code. Form fields that depend on the purpose contain this code in their rule `pre_condition`. */
  value: string
}

/** The purposes of a visit that a registration form offers to visitors. */
export class PurposesController extends Controller {
  readonly list = this.addController(new LoadedRecord(this.loadPurposes, getRowsIfList<Purpose>))

  constructor(private readonly type: FormType) {
    super()
  }

  async openPurposeDialog(purpose?: Purpose): Promise<void> {
    await openPrompt({
      heading: LANG.PURPOSE,
      fields: { key: { type: 'text', label: LANG.NAME, required: LANG.ENTER_A_PURPOSE, initialValue: purpose?.key } },
      okLabel: LANG.SAVE,
      onSave: ({ key }) => this.savePurpose(key, purpose),
    })
  }

  async deletePurpose(purpose: Purpose): Promise<void> {
    const { id, key } = purpose
    const heading = insertValues(LANG.DELETE_PURPOSE_HEADING, { key })
    if (
      !(await openPrompt({ heading, lines: [insertValues(LANG.SURE_TO_DELETE_PURPOSE, { key })], isDangerous: true }))
    )
      return
    const request = async () => {
      await requireUnchanged(purpose, findCurrentVersion(purpose, this.loadPurposes()), 'key')
      return visitorService.delete('constants', { id })
    }
    if (await this.sendWrite(`delete ${id}`, request)) await this.list.reload()
  }

  private loadPurposes() {
    return visitorService.get('getconstants', { type: this.type })
  }

  private async savePurpose(key: string, purpose?: Purpose): Promise<boolean> {
    if (!validateForm([[!key, LANG.ENTER_A_PURPOSE, 'key']])) return false
    const save = async () => {
      const currentPurpose = purpose && (await findCurrentVersion(purpose, this.loadPurposes()))
      const value = key.toLowerCase().replaceAll(' ', '_')
      return visitorService.post('setconstants', { order: 1, type: this.type, ...currentPurpose, key, value })
    }
    const sendOptions = {
      successText: LANG.PURPOSE_SAVED,
      failureText: LANG.PURPOSE_NOT_SAVED,
      failureTone: 'warning',
    } as const
    if (!(await this.sendWrite(`save ${purpose?.id}`, save, sendOptions))) return false
    void this.list.reload()
    return true
  }
}
