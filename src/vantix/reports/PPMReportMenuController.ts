import { Controller } from '@/common/screen/Controller'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { AssetService } from '../api/AssetService'
import type { Period } from '../records/node'
import { getCurrentMonth } from './dsr'
import { ExportWOReportController } from './ExportWOReportController'
import { ReportsViewController, type Template } from './ReportsViewController'

export class PPMReportMenuController extends Controller {
  readonly templateList = this.addController(new ReportsViewController())
  readonly exportDialogs = this.addController(new ExportWOReportController())
  /** Begins with the list if a template was open before the page was reloaded, so that this template is shown again. */
  view: 'cards' | 'list' = this.templateList.openRecordUuid ? 'list' : 'cards'
  dsrForm: Period & { id?: number } = getCurrentMonth()

  override start(): void {
    this.templateList.start()
  }

  get dsrTemplates(): Template[] {
    return this.templateList.pages.allRows.filter(({ type }) => type === 'DSR')
  }

  showView(view: 'cards' | 'list'): void {
    if (view === 'cards') this.templateList.close()
    this.view = view
  }

  downloadAssets(): void {
    AssetService.exportAll()
  }

  async openDsrDialog(): Promise<void> {
    if ((await openDialog(() => import('./DsrInput.vue'), { page: this })) === 'configure') this.showView('list')
  }
}
