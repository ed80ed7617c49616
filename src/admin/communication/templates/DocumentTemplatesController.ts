import { getPlanName } from '@/admin/books/usablePlans'
import { isSameId } from '@/common/format/lookupMaps'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { validateForm } from '@/common/ui/inputs/checks'
import { TemplateService, type PaymentTemplateLink } from '@/admin/services/TemplateService'
import { confirmUnmapping } from './confirmUnmapping'
import type { TemplatesOfTypeController } from './TemplatesOfTypeController'
import { SUB_ACTION_BY_DOCUMENT_TYPE, type DocumentType } from './templateTypes'

/** The choice for a plan without a template of its own. The plan then uses the default template. */
export const DEFAULT_TEMPLATE = 'DEFAULT'

export interface MappedRow {
  serial: number
  plan: string
  name: string
  id: PaymentTemplateLink['template_id']
}

/** Which templates each plan uses for receipts, credit and debit notes, and the header of the payment report. */
export class DocumentTemplatesController extends Controller {
  readonly templateActions = this.addController(
    new LoadedRecord(TemplateService.getTemplateAction, getRowsIfList<PaymentTemplateLink>),
  )
  type: DocumentType = 'PAYMENT_RECEIPT_FORMAT'
  /** The id of the chosen plan. It stays chosen when the person opens another document type. */
  selectedBillType?: number

  constructor(private readonly templateLists: TemplatesOfTypeController) {
    super()
  }

  /**
   * Leaves out a plan if its template isn't in the list of templates of this document type. The serial numbers then
   * have a gap.
   */
  get rows(): MappedRow[] {
    return this.linksOfType.flatMap(({ action, template_id: id }, at) => {
      const template = this.templateLists.findTemplate(this.type, id)
      const plan = getPlanName(action)
      return template ? { serial: at + 1, plan, name: template.name ?? '', id } : []
    })
  }

  /** The template of the chosen plan. */
  get selectedAction(): PaymentTemplateLink['template_id'] {
    const map = this.linksOfType.find(({ action }) => isSameId(action, this.selectedBillType))
    return this.templateLists.findTemplate(this.type, map?.template_id)?.id ?? DEFAULT_TEMPLATE
  }

  private get linksOfType(): PaymentTemplateLink[] {
    return (this.templateActions.value ?? []).filter(
      ({ sub_action }) => sub_action === SUB_ACTION_BY_DOCUMENT_TYPE[this.type],
    )
  }

  async setConfigurationType(type: DocumentType): Promise<void> {
    this.type = type
    await Promise.all([this.templateActions.load(), this.templateLists.getTemplatesByType(type)])
  }

  async mapTemplateWithPlan(templateId: PaymentTemplateLink['template_id']): Promise<void> {
    const [plan, subAction] = [this.selectedBillType, SUB_ACTION_BY_DOCUMENT_TYPE[this.type]]
    if (!validateForm([[!plan, LANG.PLEASE_SELECT_BILL_PLAN, 'plan']]) || !plan || !(await confirmUnmapping())) return
    const sendMapping = () =>
      templateId === DEFAULT_TEMPLATE
        ? TemplateService.deleteTemplateActionByParam(plan, subAction)
        : TemplateService.mapTemplateAction(plan, subAction, templateId)
    if (await this.sendWrite(`map ${plan} ${subAction}`, sendMapping)) this.templateActions.reloadShownData()
  }
}
