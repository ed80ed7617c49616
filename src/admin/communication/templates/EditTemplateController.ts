import { LANG } from '@/common/language/texts'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import type { StoredTemplate } from '@/common/templates/template'
import { TemplateService } from '@/admin/services/TemplateService'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { DocumentTemplatesController } from './DocumentTemplatesController'
import { confirmUnmapping } from './confirmUnmapping'
import { PlanTemplatesController } from './PlanTemplatesController'
import { TemplateFormController } from './TemplateFormController'
import { createTemplatePages } from './templatePages'
import { TemplatesOfTypeController } from './TemplatesOfTypeController'
import { PLAN_PURPOSES, type DocumentType, type TemplateType } from './templateTypes'

export type Section = 'billing' | 'myTemplate' | 'others' | DocumentType

/** The screen for the society's templates. The person also chooses here which template is used for which purpose. */
export class EditTemplateController extends AdminScreen {
  readonly templatePages = this.addController(createTemplatePages())
  readonly templateLists = this.addController(new TemplatesOfTypeController())
  readonly planTemplates = this.addController(new PlanTemplatesController())
  readonly documentTemplates = this.addController(new DocumentTemplatesController(this.templateLists))
  readonly templateForm: TemplateFormController = this.addController(
    new TemplateFormController({ onTemplatesChanged: this.reloadTemplates }),
  )
  /** The default templates, which all societies share. */
  readonly typeWiseTemplate = this.addController(
    new LoadedRecord(TemplateService.getTemplatesByDefault, getRowsIfList<StoredTemplate>),
  )
  showsetting: Section = 'billing'
  typeTemplate: TemplateType = 'View'

  /** The society's own templates, followed by the shared ones. */
  get templatesOfChosenType(): StoredTemplate[] {
    const societyTemplates = this.templateLists.templatesOfType[this.typeTemplate]?.value
    const isUnlisted = ({ id, type }: StoredTemplate) =>
      type === this.typeTemplate && !this.templateLists.findTemplate(this.typeTemplate, id)
    return societyTemplates ? [...societyTemplates, ...(this.typeWiseTemplate.value ?? []).filter(isUnlisted)] : []
  }

  override start(): void {
    void this.typeWiseTemplate.load()
    void this.templatePages.search()
    void this.showSection('billing')
  }

  async showSection(section: Section): Promise<void> {
    this.showsetting = section
    if (section === 'billing') {
      await Promise.all([
        this.planTemplates.storedLinks.load(),
        ...PLAN_PURPOSES.map(({ type }) => this.templateLists.getTemplatesByType(type)),
      ])
    } else if (section === 'others') await this.templateLists.getTemplatesByType(this.typeTemplate)
    else if (section !== 'myTemplate') await this.documentTemplates.setConfigurationType(section)
  }

  async chnageTypeWiseTemplate(type: TemplateType): Promise<void> {
    this.typeTemplate = type
    await this.templateLists.getTemplatesByType(type, true)
  }

  /** Makes this the template that the society uses for the template's type, such as SMS. */
  async mapTemplate({ id }: StoredTemplate): Promise<void> {
    const selectTemplate = () => TemplateService.mapTemplate(id)
    if (await this.sendWrite(`select ${id}`, selectTemplate, { successText: LANG.TEMPLATE_MAPPED }))
      await this.reloadTemplates()
  }

  async deleteTemplate({ id }: StoredTemplate): Promise<void> {
    if (!(await confirmUnmapping(true))) return
    if (await this.sendWrite(`delete ${id}`, () => TemplateService.deleteTemplate(id))) await this.reloadTemplates(true)
  }

  /** Pass true if templates were added, changed or deleted. The list then returns to its first page. */
  private async reloadTemplates(returnsToFirstPage = false): Promise<void> {
    this.templateLists.reloadShownData()
    this.typeWiseTemplate.reloadShownData()
    await (returnsToFirstPage ? this.templatePages.goToPage(1) : this.templatePages.reload())
  }
}
