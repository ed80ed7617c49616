import { isSameId } from '@/common/format/lookupMaps'
import { isNoError } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { listIn, Loaded } from '@/common/screen/Loaded'
import type { Plan } from '@/common/society/plan'
import { TemplateService, type PlanMap } from '@/admin/services/TemplateService'
import { confirmUnmapping } from './confirmUnmapping'

export const NO_TEMPLATE = 'null'

/** The templates by which each plan's bills are printed, sent and reminded of. */
export class PlanMapsController extends Controller {
  readonly maps = this.has(new Loaded(TemplateService.billTemplates, listIn<PlanMap>))

  entryOf({ id: sub_action, name }: Plan, action: string): PlanMap {
    const row = this.maps.value?.find((map) => map.action === action && isSameId(map.sub_action, sub_action))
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
    const { addTemplateMap, updateTemplateMap, deleteTemplateMap } = TemplateService
    const isRemoved = !entry.template_id || entry.template_id === NO_TEMPLATE
    const verb = isRemoved ? deleteTemplateMap : entry.id ? updateTemplateMap : addTemplateMap
    await this.send('map', () => verb(entry), { accepted: isNoError, success: false })
    await this.maps.load()
  }
}
