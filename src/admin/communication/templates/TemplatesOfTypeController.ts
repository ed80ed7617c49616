import { isSameId } from '@/common/format/lookupMaps'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import type { StoredTemplate } from '@/common/templates/template'
import type { Choice } from '@/common/ui/dialogs/ask'
import { TemplateService } from '@/admin/services/TemplateService'
import type { TemplateType } from './templateTypes'

/** The templates of each type, asked for once and kept until one changes. */
export class TemplatesOfTypeController extends Controller {
  readonly templatesOfType: Partial<Record<TemplateType, LoadedRecord<unknown, StoredTemplate[]>>> = {}

  async getTemplatesByType(type: TemplateType, force = false): Promise<void> {
    const request = () => TemplateService.getTemplatesByType(type)
    const list = (this.templatesOfType[type] ??= this.addController(
      new LoadedRecord<unknown, StoredTemplate[]>(request, getRowsIfList),
    ))
    if (force || !(list.value?.length || list.loading)) await list.load()
  }

  find(type: TemplateType, id: unknown): StoredTemplate | undefined {
    return this.templatesOfType[type]?.value?.find((template) => isSameId(template.id, id))
  }

  /** A chosen template of another type is among them, so that it does not look like none. */
  choices(type: TemplateType, chosen: Choice['value']): Choice[] {
    const listed = (this.templatesOfType[type]?.value ?? []).map(({ id, name }) => ({
      value: id,
      label: name || `#${id}`,
    }))
    return Number(chosen) && !this.find(type, chosen) ? [...listed, { value: chosen, label: `#${chosen}` }] : listed
  }
}
