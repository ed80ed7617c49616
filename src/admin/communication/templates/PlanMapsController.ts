import { isNoError } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import type { Plan } from '@/common/society/plan'
import { findPlanMap, NO_TEMPLATE, savePlanMap, TemplateService, type PlanMap } from '@/admin/services/TemplateService'
import { confirmUnmapping } from './confirmUnmapping'

/** The templates by which each plan's bills are printed, sent and reminded of. */
export class PlanMapsController extends Controller {
  readonly maps = this.addController(new LoadedRecord(TemplateService.billTemplates, getRowsIfList<PlanMap>))

  entryOf({ id: sub_action, name }: Plan, action: string): PlanMap {
    const row = findPlanMap(this.maps.value, action, sub_action)
    return {
      id: row?.id ?? null,
      name,
      action,
      sub_action,
      template_id: row?.template_id ?? NO_TEMPLATE,
      is_working: 0,
    }
  }

  /** Takes an entry with the template that was just chosen. */
  async templateMapping(entry: PlanMap): Promise<void> {
    if (!(await confirmUnmapping())) return
    const report = { isAccepted: isNoError, successText: false } as const
    await this.sendWrite(`map ${entry.action} ${entry.sub_action}`, () => savePlanMap(entry), report)
    this.maps.reloadShownData()
  }
}
