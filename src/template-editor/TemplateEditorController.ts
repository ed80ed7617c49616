import { encodedPath, withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { askBeforeUnload, replacePage } from '@/common/session/leave'
import { getSignedInUser } from '@/common/session/session'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { loadCurrentTemplate } from '@/common/templates/currentTemplate'
import {
  readDraft,
  readTemplateForEditor,
  storeDraft,
  confirmOverwriting,
  readStoredTemplate,
  type Template,
} from '@/common/templates/template'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { createChargeVariables, SOCIETY_VARIABLES, VARIABLES, type Charge, type Variable } from './variables'

export const TEMPLATE_SCREEN = '../admin/#/template'

/** The editor asks for none of these. They are changed later, on the template screen. */
const NEW_TEMPLATE = { name: 'New Template', subject: 'New Template', type: 'Email' }

const CHANGES_BETWEEN_DRAFTS = 5

/** The page's one template: what it starts from, the variables that it can hold, and its saving. */
export class TemplateEditorController extends Controller {
  readonly template = readTemplateForEditor()
  /** Once somebody else has signed in, this page sends nothing more. */
  private readonly user = getSignedInUser()
  private readonly stored = readStoredTemplate()
  private charges: Charge[] = []
  private unsavedChanges = 0

  get body(): string {
    return String((this.template && readDraft(this.template)) ?? this.template?.body ?? '')
  }

  override start(): void {
    if (!this.template) return
    void this.loadCharges()
    addEventListener('beforeunload', this.warnOfLoss)
    this.onEnd(() => removeEventListener('beforeunload', this.warnOfLoss))
  }

  /** The placeholder for a block of this kind; undefined when it holds no variable, or none was chosen. */
  async chooseVariable(kind: unknown, heading: string): Promise<string | undefined> {
    const lists = new Map<unknown, () => Variable[]>([
      ['drop-one', () => VARIABLES],
      ['drop-one-society', () => SOCIETY_VARIABLES],
      ['drop-one-charge', () => this.charges.flatMap(createChargeVariables)],
    ])
    const list = lists.get(kind)
    const path = list && (await openDialog(() => import('./VariableChooser.vue'), { heading, list }, { size: 'sm' }))
    return path && `{{bill.${path}}}`
  }

  onBodyChange(body: () => string): void {
    if (++this.unsavedChanges % CHANGES_BETWEEN_DRAFTS === 0) storeDraft(this.template!, body())
  }

  markUnsaved(): void {
    this.unsavedChanges ||= 1
  }

  async save(body: string): Promise<void> {
    const template = this.template!
    storeDraft(template, body)
    const first = () => confirmOverwriting(template)
    const post = () => store({ ...template, body }, this.user, this.stored)
    if (!(await this.sendWrite('save', post, { beforeRequest: first, successText: false }))) return
    this.unsavedChanges = 0
    replacePage(TEMPLATE_SCREEN)
  }

  private async loadCharges(): Promise<void> {
    const reply = await this.acceptedReply('charges', DataService.getRequest('getAllChargesName'), {
      isAccepted: containsList,
    })
    this.charges = parseListReply<Charge>(reply).rows
  }

  private warnOfLoss(event: BeforeUnloadEvent): void {
    if (this.unsavedChanges) askBeforeUnload(event)
  }
}

/** An update goes to the template's own society, which for a shared one is 0. */
async function store(template: Template, { societyId }: SessionRecord, before?: Template) {
  const { id, body, editable, customer_id = societyId } = template
  if (editable) {
    return DataService.postMSGRequest(withQuery('v1/template', { customer_id: societyId }), { body, ...NEW_TEMPLATE })
  }
  const changed = mergeChanges(await loadCurrentTemplate(template), before, template)
  return DataService.putMSGRequest(withQuery(encodedPath`v1/template/${id!}`, { customer_id }), changed)
}
