import { hasNoError } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import type { Plan } from '@/common/society/plan'
import {
  findPlanMap,
  NO_TEMPLATE,
  saveOrDeletePlanMap,
  TemplateService,
  type PlanMap,
} from '@/admin/services/TemplateService'
import { confirmUnmapping } from './confirmUnmapping'

/** Which templates each plan uses to print its bills, to send them, and to remind of them. */
export class PlanTemplatesController extends Controller {
  readonly storedMaps = this.addController(new LoadedRecord(TemplateService.billTemplates, getRowsIfList<PlanMap>))

  createPlanTemplateLink({ id: sub_action, name }: Plan, action: string): PlanMap {
    const storedMap = findPlanMap(this.storedMaps.value, action, sub_action)
    return {
      id: storedMap?.id ?? null,
      name,
      action,
      sub_action,
      template_id: storedMap?.template_id ?? NO_TEMPLATE,
      is_working: 0,
    }
  }

  /** Saves which template a plan uses. `planMap` already contains the newly chosen template. */
  async templateMapping(planMap: PlanMap): Promise<void> {
    if (!(await confirmUnmapping())) return
    const sendOptions = { isAccepted: hasNoError, successText: false } as const
    await this.sendWrite(`map ${planMap.action} ${planMap.sub_action}`, () => saveOrDeletePlanMap(planMap), sendOptions)
    this.storedMaps.reloadShownData()
  }
}
