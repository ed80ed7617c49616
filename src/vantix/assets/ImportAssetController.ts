import { download } from '@/common/files/download'
import { tableToExcel } from '@/common/files/tableToExcel'
import { isSuccess, getReplyMessage } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { toast } from '@/common/toast'
import { AssetsService } from '../api/AssetsService'
import { loadAssets } from '../frame/loadSite'
import { site } from '../frame/siteCaches'
import { FORM_TYPE } from '../records/constants'

export const SHEET_RULES = { extensions: ['xls', 'xlsx'], wrongType: LANG.XLS_OR_XLSX_ONLY }

/** Hands a spreadsheet of assets to the service as it is. */
export class ImportAssetController extends Controller {
  file?: File
  /** What the last upload came to. */
  outcome?: { tone: 'success' | 'error'; lines: string[] }

  take(file?: File): void {
    this.file = file
    this.outcome = undefined
  }

  /** An empty sheet with the columns of the site's asset form. */
  downloadTemplate(): void {
    const form = site.allForms[FORM_TYPE.ASSET]
    if (!form) return toast('error', LANG.COULD_NOT_LOAD)
    const table = document.createElement('table')
    const headings = table.insertRow()
    for (const { col_name } of form.fields) headings.insertCell().textContent = col_name
    download(tableToExcel(table, LANG.ASSETS), 'asset-template.xls')
  }

  async submit(): Promise<void> {
    const { file } = this
    if (!file) return
    this.outcome = undefined
    const reply = await this.sendWrite('import', () => AssetsService.importAssets({ file }), { isAccepted: () => true })
    if (!reply) return
    const rows: unknown[] = Array.isArray(reply.data) ? reply.data : []
    if (!isSuccess(reply)) {
      this.outcome = {
        tone: 'error',
        lines: rows.length ? rows.map(String) : [getReplyMessage(reply) || LANG.NOT_ACCEPTED],
      }
      return
    }
    this.file = undefined
    this.outcome = { tone: 'success', lines: [fill(LANG.ASSETS_IMPORTED, { count: rows.length })] }
    void loadAssets()
  }
}
