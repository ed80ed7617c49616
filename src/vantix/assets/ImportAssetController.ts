import { download } from '@/common/files/download'
import { tableToExcel } from '@/common/files/tableToExcel'
import { isSuccess, getReplyMessage } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { toast } from '@/common/toast'
import { AssetsService } from '../api/AssetsService'
import { loadAssets } from '../frame/loadSite'
import { site } from '../frame/siteCaches'
import { FORM_TYPE } from '../records/constants'

export const SPREADSHEET_RULES = { extensions: ['xls', 'xlsx'], wrongTypeText: LANG.XLS_OR_XLSX_ONLY }

export class ImportAssetController extends Controller {
  file?: File
  uploadResult?: { tone: 'success' | 'error'; lines: string[] }

  selectFile(file?: File): void {
    this.file = file
    this.uploadResult = undefined
  }

  /** Downloads an empty spreadsheet with the columns of the site's asset form. */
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
    this.uploadResult = undefined
    const reply = await this.sendWrite('import', () => AssetsService.importAssets({ file }), { isAccepted: () => true })
    if (!reply) return
    const rows: unknown[] = Array.isArray(reply.data) ? reply.data : []
    if (!isSuccess(reply)) {
      this.uploadResult = {
        tone: 'error',
        lines: rows.length ? rows.map(String) : [getReplyMessage(reply) || LANG.NOT_ACCEPTED],
      }
      return
    }
    this.file = undefined
    this.uploadResult = { tone: 'success', lines: [insertValues(LANG.ASSETS_IMPORTED, { count: rows.length })] }
    void loadAssets()
  }
}
