import { LANG } from '@/common/language/texts'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import type { StoredTemplate } from '@/common/templates/template'
import { TemplateService } from '@/admin/services/TemplateService'
import { AdminScreen } from '@/admin/shell/Screen'
import { ActionMapsController } from './ActionMapsController'
import { confirmUnmapping } from './confirmUnmapping'
import { PlanMapsController } from './PlanMapsController'
import { TemplateFormController } from './TemplateFormController'
import { templatePages } from './templatePages'
import { TemplatesOfTypeController } from './TemplatesOfTypeController'
import { PLAN_PURPOSES, type DocumentType, type TemplateType } from './templateTypes'

export type Section = 'billing' | 'myTemplate' | 'others' | DocumentType

/** The society's templates, and which of them serves which purpose. */
export class EditTemplateController extends AdminScreen {
  readonly pages = this.addController(templatePages())
  readonly types = this.addController(new TemplatesOfTypeController())
  readonly plans = this.addController(new PlanMapsController())
  readonly actions = this.addController(new ActionMapsController(this.types))
  readonly form: TemplateFormController = this.addController(new TemplateFormController({ changed: this.reload }))
  /** The defaults that all societies share. */
  readonly typeWiseTemplate = this.addController(
    new LoadedRecord(TemplateService.getTemplatesByDefault, getRowsIfList<StoredTemplate>),
  )
  showsetting: Section = 'billing'
  typeTemplate: TemplateType = 'View'

  /** The society's own, then the shared ones. */
  get listedOfType(): StoredTemplate[] {
    const own = this.types.templatesOfType[this.typeTemplate]?.value
    const isMissing = ({ id, type }: StoredTemplate) =>
      type === this.typeTemplate && !this.types.find(this.typeTemplate, id)
    return own ? [...own, ...(this.typeWiseTemplate.value ?? []).filter(isMissing)] : []
  }

  override start(): void {
    void this.typeWiseTemplate.load()
    void this.pages.search()
    void this.show('billing')
  }

  async show(section: Section): Promise<void> {
    this.showsetting = section
    if (section === 'billing') {
      await Promise.all([
        this.plans.maps.load(),
        ...PLAN_PURPOSES.map(({ type }) => this.types.getTemplatesByType(type)),
      ])
    } else if (section === 'others') await this.types.getTemplatesByType(this.typeTemplate)
    else if (section !== 'myTemplate') await this.actions.setConfigurationType(section)
  }

  async chnageTypeWiseTemplate(type: TemplateType): Promise<void> {
    this.typeTemplate = type
    await this.types.getTemplatesByType(type, true)
  }

  /** Makes it the society's selected template of its type. */
  async mapTemplate({ id }: StoredTemplate): Promise<void> {
    const select = () => TemplateService.mapTemplate(id)
    if (await this.sendWrite(`select ${id}`, select, { successText: LANG.TEMPLATE_MAPPED })) await this.reload()
  }

  async deleteTemplate({ id }: StoredTemplate): Promise<void> {
    if (!(await confirmUnmapping(true))) return
    if (await this.sendWrite(`delete ${id}`, () => TemplateService.deleteTemplate(id))) await this.reload(true)
  }

  /** `isSaved`: templates were added, changed or deleted, and the list shows its first page again. */
  private async reload(isSaved = false): Promise<void> {
    this.types.reloadShownData()
    this.typeWiseTemplate.reloadShownData()
    await (isSaved ? this.pages.goTo(1) : this.pages.reload())
  }
}
