import { hasExtension } from '@/common/files/fileNames'
import { isNoError, getReplyMessage, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { TaskService } from '@/vantix/api/legacy/TaskService'
import { showMessage } from '../dialogs'
import { saying } from '../outcome'

const isSheet = ({ name }: File) => hasExtension(name, ['xls', 'xlsx'])

export class ImportTasksController extends Controller {
  file?: File

  setFile(file: File): void {
    this.file = file
    validateForm([[!isSheet(file), LANG.XLS_OR_XLSX_ONLY]])
  }

  async importTask(): Promise<void> {
    const { file } = this
    const isFit = validateForm([
      [!file, LANG.SELECT_AN_XLS_OR_XLSX_FILE],
      [file && !isSheet(file), LANG.NOT_AN_EXCEL_FILE],
    ])
    if (!file || !isFit) return
    if (await this.sendWrite('import', () => TaskService.importTask({ file }).then(listFaults), saying()))
      this.file = undefined
  }
}

function listFaults(reply: ApiReply): ApiReply {
  const faults = !isNoError(reply) && Array.isArray(reply?.data) ? reply.data : []
  if (faults.length) void showMessage(getReplyMessage(reply) ?? LANG.IMPORT_PPM, faults)
  return reply
}
