import { isNoError } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { listIn, Loaded } from '@/common/screen/Loaded'
import type { Plan } from '@/common/society/plan'
import { mapOf, NO_TEMPLATE, storeMap, TemplateService, type PlanMap } from '@/admin/services/TemplateService'
import { confirmUnmapping } from './confirmUnmapping'

/** The templates by which each plan's bills are printed, sent and reminded of. */
export class PlanMapsController extends Controller {
  readonly maps = this.has(new Loaded(TemplateService.billTemplates, listIn<PlanMap>))

  entryOf({ id: sub_action, name }: Plan, action: string): PlanMap {
    const row = mapOf(this.maps.value, action, sub_action)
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
    const report = { accepted: isNoError, success: false } as const
    await this.send(`map ${entry.action} ${entry.sub_action}`, () => storeMap(entry), report)
    this.maps.readAgain()
  }
}
