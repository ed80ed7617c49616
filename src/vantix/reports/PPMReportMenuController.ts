import { Controller } from '@/common/screen/Controller'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { AssetService } from '../api/AssetService'
import type { Period } from '../records/node'
import { thisMonth } from './dsr'
import { ExportWOReportController } from './ExportWOReportController'
import { ReportsViewController, type Template } from './ReportsViewController'

export class PPMReportMenuController extends Controller {
  readonly list = this.addController(new ReportsViewController())
  readonly exports = this.addController(new ExportWOReportController())
  /** A reload returns to the template that was open. */
  view: 'cards' | 'list' = this.list.openUuid ? 'list' : 'cards'
  dsr: Period & { id?: number } = thisMonth()

  override start(): void {
    this.list.start()
  }

  get dsrTemplates(): Template[] {
    return this.list.pages.allRows.filter(({ type }) => type === 'DSR')
  }

  show(view: 'cards' | 'list'): void {
    if (view === 'cards') this.list.close()
    this.view = view
  }

  downloadAssets(): void {
    AssetService.exportAll()
  }

  async openDsr(): Promise<void> {
    if ((await openDialog(() => import('./DsrInput.vue'), { page: this })) === 'configure') this.show('list')
  }
}
