import { containsList, parseListReply, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { Table } from '@/common/ui/lists/Table'
import { FormService } from '../api/FormService'
import { getActiveSiteId } from '../api/AuthService'
import { FORM_TYPE } from '../records/constants'
import type { StoredForm } from '../records/form'
import { warningDelete } from '../frame/warningDelete'

const REQUIRES_DATA = { isAccepted: ({ data }: ApiReply) => Boolean(data) }

export class TemplateController extends Controller {
  forms: StoredForm[] = []
  /** Why the forms could not be loaded. */
  reason?: string
  readonly table = new Table(() => this.forms, { pageSize: Infinity })

  override start(): void {
    void this.getAllForm()
  }

  override reloadShownData(): void {
    void this.getAllForm()
  }

  async getAllForm(): Promise<void> {
    const request = FormService.getAllForm({ type: Object.values(FORM_TYPE) })
    const outcome = await this.getReplyOrFailureReason('forms', request, containsList)
    if (!outcome) return
    this.reason = outcome.reason
    if (outcome.reply) this.forms = parseListReply<StoredForm>(outcome.reply).rows
  }

  /** After a template is saved, opens an empty dialog for the next one. */
  async addTemplate(): Promise<void> {
    const isAdded = await openPrompt({
      heading: LANG.ADD_A_NEW_TEMPLATE,
      fields: {
        Name: { type: 'text', label: LANG.NAME, required: true },
        type: { type: 'text', label: LANG.TYPE, required: true },
      },
      okLabel: LANG.ADD,
      cancelLabel: LANG.CLOSE,
      onSave: this.createForm,
    })
    if (isAdded) await this.addTemplate()
  }

  async deleteForm(form: StoredForm): Promise<void> {
    if (!(await warningDelete({ Name: form.name }))) return
    if (await this.sendWrite(`delete ${form.id}`, () => FormService.deleteForm(form), REQUIRES_DATA)) {
      this.forms = this.forms.filter(({ id }) => id !== form.id)
    }
  }

  private async createForm(form: { Name: string; type: string }): Promise<boolean> {
    const create = () => FormService.createForm({ ...form, society_id: getActiveSiteId()! })
    const reply = await this.sendWrite(`create ${form.Name}`, create, REQUIRES_DATA)
    if (reply?.data) this.forms.unshift(reply.data)
    return Boolean(reply)
  }
}
