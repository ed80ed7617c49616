import { hasNoError } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import type { Plan } from '@/common/society/plan'
import {
  findPlanTemplateLink,
  NO_TEMPLATE,
  saveOrDeletePlanTemplateLink,
  TemplateService,
  type PlanTemplateLink,
} from '@/admin/services/TemplateService'
import { confirmUnmapping } from './confirmUnmapping'

/** Which templates each plan uses to print its bills, to send them, and to remind of them. */
export class PlanTemplatesController extends Controller {
  readonly storedLinks = this.addController(
    new LoadedRecord(TemplateService.billTemplates, getRowsIfList<PlanTemplateLink>),
  )

  createPlanTemplateLink({ id: sub_action, name }: Plan, action: string): PlanTemplateLink {
    const storedLink = findPlanTemplateLink(this.storedLinks.value, action, sub_action)
    return {
      id: storedLink?.id ?? null,
      name,
      action,
      sub_action,
      template_id: storedLink?.template_id ?? NO_TEMPLATE,
      is_working: 0,
    }
  }

  /** Saves which template a plan uses. `templateLink` already contains the newly chosen template. */
  async templateMapping(templateLink: PlanTemplateLink): Promise<void> {
    if (!(await confirmUnmapping())) return
    const sendOptions = { isAccepted: hasNoError, successText: false } as const
    await this.sendWrite(
      `map ${templateLink.action} ${templateLink.sub_action}`,
      () => saveOrDeletePlanTemplateLink(templateLink),
      sendOptions,
    )
    this.storedLinks.reloadShownData()
  }
}
