import { getPlanName } from '@/admin/books/usablePlans'
import { isSameId } from '@/common/format/lookupMaps'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import { validateForm } from '@/common/ui/inputs/checks'
import { TemplateService, type ActionMap } from '@/admin/services/TemplateService'
import { confirmUnmapping } from './confirmUnmapping'
import type { TemplatesOfTypeController } from './TemplatesOfTypeController'
import { SUB_ACTIONS, type DocumentType } from './templateTypes'

/** No template of the society's own. */
export const DEFAULT = 'DEFAULT'

export interface MappedRow {
  serial: number
  plan: string
  name: string
  id: ActionMap['template_id']
}

/** The templates of each plan's receipts, notes and payment report. */
export class ActionMapsController extends Controller {
  readonly templateActions = this.addController(
    new LoadedRecord(TemplateService.getTemplateAction, getRowsIfList<ActionMap>),
  )
  type: DocumentType = 'PAYMENT_RECEIPT_FORMAT'
  /** The plan's id. It is kept from one type to the next. */
  selectedBillType?: number

  constructor(private readonly types: TemplatesOfTypeController) {
    super()
  }

  /** A map whose template is not among those of the type gives no row, and leaves a gap in the serial numbers. */
  get rows(): MappedRow[] {
    return this.maps.flatMap(({ action, template_id: id }, at) => {
      const template = this.types.find(this.type, id)
      const plan = getPlanName(action)
      return template ? { serial: at + 1, plan, name: template.name ?? '', id } : []
    })
  }

  /** The template of the chosen plan. */
  get selectedAction(): ActionMap['template_id'] {
    const map = this.maps.find(({ action }) => isSameId(action, this.selectedBillType))
    return this.types.find(this.type, map?.template_id)?.id ?? DEFAULT
  }

  private get maps(): ActionMap[] {
    return (this.templateActions.value ?? []).filter(({ sub_action }) => sub_action === SUB_ACTIONS[this.type])
  }

  async setConfigurationType(type: DocumentType): Promise<void> {
    this.type = type
    await Promise.all([this.templateActions.load(), this.types.getTemplatesByType(type)])
  }

  async mapTemplateWithPlan(templateId: ActionMap['template_id']): Promise<void> {
    const [plan, subAction] = [this.selectedBillType, SUB_ACTIONS[this.type]]
    if (!validateForm([[!plan, LANG.PLEASE_SELECT_BILL_PLAN, 'plan']]) || !plan || !(await confirmUnmapping())) return
    const request = () =>
      templateId === DEFAULT
        ? TemplateService.deleteTemplateActionByParam(plan, subAction)
        : TemplateService.mapTemplateAction(plan, subAction, templateId)
    if (await this.sendWrite(`map ${plan} ${subAction}`, request)) this.templateActions.reloadShownData()
  }
}
