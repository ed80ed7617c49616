import { isSameId } from '@/common/format/lookupMaps'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import type { StoredTemplate } from '@/common/templates/template'
import type { Choice } from '@/common/ui/dialogs/ask'
import { TemplateService } from '@/admin/services/TemplateService'
import type { TemplateType } from './templateTypes'

/** The templates of each type. They are loaded when the type is first needed, and again when a template changes. */
export class TemplatesOfTypeController extends Controller {
  readonly templatesOfType: Partial<Record<TemplateType, LoadedRecord<unknown, StoredTemplate[]>>> = {}

  async getTemplatesByType(type: TemplateType, force = false): Promise<void> {
    const request = () => TemplateService.getTemplatesByType(type)
    const templates = (this.templatesOfType[type] ??= this.addController(
      new LoadedRecord<unknown, StoredTemplate[]>(request, getRowsIfList),
    ))
    if (force || !(templates.value?.length || templates.loading)) await templates.load()
  }

  findTemplate(type: TemplateType, id: unknown): StoredTemplate | undefined {
    return this.templatesOfType[type]?.value?.find((template) => isSameId(template.id, id))
  }

  /** Adds the chosen template if the type's list doesn't contain it. Without it, the field would look empty. */
  getTemplateChoices(type: TemplateType, chosenId: Choice['value']): Choice[] {
    const templateChoices = (this.templatesOfType[type]?.value ?? []).map(({ id, name }) => ({
      value: id,
      label: name || `#${id}`,
    }))
    return Number(chosenId) && !this.findTemplate(type, chosenId)
      ? [...templateChoices, { value: chosenId, label: `#${chosenId}` }]
      : templateChoices
  }
}
