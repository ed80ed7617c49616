import { visitorService } from '@/admin/services/visitorService'
import { asShown, current } from '@/common/http/current'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { listIn, Loaded } from '@/common/screen/Loaded'
import { ask } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
import type { FormType } from '../customForm'

export interface Purpose {
  id: number
  /** As it is shown. */
  key: string
  /** Its code, by which a field's pre-condition names it. */
  value: string
}

/** The purposes of a visit that one registration form offers. */
export class PurposesController extends Controller {
  readonly list = this.has(new Loaded(this.getPurposes, listIn<Purpose>))

  constructor(private readonly type: FormType) {
    super()
  }

  /** Without a purpose, a new one. */
  async edit(purpose?: Purpose): Promise<void> {
    await ask({
      heading: LANG.PURPOSE,
      fields: { key: { type: 'text', label: LANG.NAME, needed: LANG.ENTER_A_PURPOSE, value: purpose?.key } },
      ok: LANG.SAVE,
      save: ({ key }) => this.savePurpose(key, purpose),
    })
  }

  async deletePurpose(purpose: Purpose): Promise<void> {
    const { id, key } = purpose
    const heading = fill(LANG.DELETE_PURPOSE_HEADING, { key })
    if (!(await ask({ heading, lines: [fill(LANG.SURE_TO_DELETE_PURPOSE, { key })], danger: true }))) return
    const request = async () => {
      await asShown(purpose, current(purpose, this.getPurposes()), 'key')
      return visitorService.delete('constants', { id })
    }
    if (await this.send(`delete ${id}`, request)) await this.list.reload()
  }

  private getPurposes() {
    return visitorService.get('getconstants', { type: this.type })
  }

  private async savePurpose(key: string, purpose?: Purpose): Promise<boolean> {
    if (!passes([[!key, LANG.ENTER_A_PURPOSE, 'key']])) return false
    const save = async () => {
      const now = purpose && (await current(purpose, this.getPurposes()))
      const value = key.toLowerCase().replaceAll(' ', '_')
      return visitorService.post('setconstants', { order: 1, type: this.type, ...now, key, value })
    }
    const report = { success: LANG.PURPOSE_SAVED, failure: LANG.PURPOSE_NOT_SAVED, kind: 'warning' } as const
    if (!(await this.send(`save ${purpose?.id}`, save, report))) return false
    void this.list.reload()
    return true
  }
}
