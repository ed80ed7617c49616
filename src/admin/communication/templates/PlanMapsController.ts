import { isSameId } from '@/common/format/lookupMaps'
import { beforehand } from '@/common/http/current'
import { isNoError, rowsOrThrow } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { listIn, Loaded } from '@/common/screen/Loaded'
import type { Plan } from '@/common/society/plan'
import { TemplateService, type PlanMap } from '@/admin/services/TemplateService'
import { confirmUnmapping } from './confirmUnmapping'

export const NO_TEMPLATE = 'null'

const mapOf = (maps: readonly PlanMap[] = [], action: string, plan: PlanMap['sub_action']) =>
  maps.find((map) => map.action === action && isSameId(map.sub_action, plan))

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
    const { action, sub_action, template_id } = entry
    const write = async () => {
      // Somebody else may have added or removed the map since.
      const maps = rowsOrThrow<PlanMap>(await beforehand(TemplateService.billTemplates()))
      const id = mapOf(maps, action, sub_action)?.id ?? null
      const { addTemplateMap, updateTemplateMap, deleteTemplateMap } = TemplateService
      const isRemoved = !template_id || template_id === NO_TEMPLATE
      const verb = isRemoved ? deleteTemplateMap : id ? updateTemplateMap : addTemplateMap
      return verb({ ...entry, id })
    }
    await this.send(`map ${action} ${sub_action}`, write, { accepted: isNoError, success: false })
    this.maps.readAgain()
  }
}
