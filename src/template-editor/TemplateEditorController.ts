import { encodedPath, withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { askBeforeUnload, replacePage } from '@/common/session/replacePage'
import { getSignedInUser } from '@/common/session/session'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { loadCurrentTemplate } from '@/common/templates/currentTemplate'
import {
  readDraft,
  readTemplateForEditor,
  storeDraft,
  confirmIfShared,
  readTemplateWithoutChanges,
  type Template,
} from '@/common/templates/template'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { createChargeVariables, SOCIETY_VARIABLES, BILL_VARIABLES, type Charge, type Variable } from './variables'

export const TEMPLATE_SCREEN_URL = '../admin/#/template'

/** The first values of a new template. The editor has no fields for them, but the template screen can change them. */
const NEW_TEMPLATE_FIELDS = { name: 'New Template', subject: 'New Template', type: 'Email' }

const CHANGES_BETWEEN_DRAFTS = 5

/** Holds the template that the page edits, offers the variables for it, and saves it. */
export class TemplateEditorController extends Controller {
  readonly template = readTemplateForEditor()
  /** The user who opened the page. The page sends no requests after a different user has signed in. */
  private readonly user = getSignedInUser()
  private readonly storedTemplate = readTemplateWithoutChanges()
  private charges: Charge[] = []
  private unsavedChanges = 0

  get body(): string {
    return String((this.template && readDraft(this.template)) ?? this.template?.body ?? '')
  }

  override start(): void {
    if (!this.template) return
    void this.loadCharges()
    addEventListener('beforeunload', this.warnBeforeLeaving)
    this.onEnd(() => removeEventListener('beforeunload', this.warnBeforeLeaving))
  }

  /**
   * Lets the person choose a variable for this kind of template block, and returns its placeholder. Returns undefined
   * if nothing was chosen, or if such blocks have no variables.
   */
  async choosePlaceholder(kind: unknown, heading: string): Promise<string | undefined> {
    const variableGetters = new Map<unknown, () => Variable[]>([
      ['drop-one', () => BILL_VARIABLES],
      ['drop-one-society', () => SOCIETY_VARIABLES],
      ['drop-one-charge', () => this.charges.flatMap(createChargeVariables)],
    ])
    const getVariables = variableGetters.get(kind)
    const path =
      getVariables &&
      (await openDialog(() => import('./VariableChooser.vue'), { heading, getVariables }, { size: 'sm' }))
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
    const confirmSaving = () => confirmIfShared(template)
    const sendTemplate = () => saveTemplate({ ...template, body }, this.user, this.storedTemplate)
    if (!(await this.sendWrite('save', sendTemplate, { beforeRequest: confirmSaving, successText: false }))) return
    this.unsavedChanges = 0
    replacePage(TEMPLATE_SCREEN_URL)
  }

  private async loadCharges(): Promise<void> {
    const reply = await this.getAcceptedReply('charges', DataService.getRequest('getAllChargesName'), {
      isAccepted: containsList,
    })
    this.charges = parseListReply<Charge>(reply).rows
  }

  private warnBeforeLeaving(event: BeforeUnloadEvent): void {
    if (this.unsavedChanges) askBeforeUnload(event)
  }
}

/** An update is sent with the template's own society id. For a shared template, this id is 0. */
async function saveTemplate(template: Template, { societyId }: SessionRecord, storedTemplate?: Template) {
  const { id, body, editable, customer_id = societyId } = template
  if (editable) {
    return DataService.postMSGRequest(withQuery('v1/template', { customer_id: societyId }), {
      body,
      ...NEW_TEMPLATE_FIELDS,
    })
  }
  const changedTemplate = mergeChanges(await loadCurrentTemplate(template), storedTemplate, template)
  return DataService.putMSGRequest(withQuery(encodedPath`v1/template/${id!}`, { customer_id }), changedTemplate)
}
