import { ViewStack } from '@/admin/shell/ViewStack'
import { LANG } from '@/common/language/texts'
import { validateForm } from '@/common/ui/inputs/checks'
import type { Pass } from './pass'
import { PassFormController } from './PassFormController'
import { SearchPassController } from './SearchPassController'

/** A resident's passes and visits, and the form that creates a pass for a visitor. */
export class CreatePassController extends SearchPassController {
  readonly page = this.addController(new ViewStack(this.shell, { read: LANG.VISITOR_PASS, create: LANG.GENERATE_PASS }))
  readonly editor = this.addController(new PassFormController(this.shell))

  override async searchItems(): Promise<void> {
    const { length } = this.inputData
    if (validateForm([[length && (length < 4 || length > 10), LANG.SEARCH_WITH_4_TO_10, 'search']]))
      await super.searchItems()
  }

  editPass(pass?: Pass): void {
    this.editor.open(pass)
    this.page.show('create')
  }

  async createPass(): Promise<void> {
    if (await this.page.closeAfterSave(this.editor.save())) await this.load('Pass')
  }
}
