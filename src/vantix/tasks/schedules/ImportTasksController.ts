import { hasExtension } from '@/common/files/fileNames'
import { hasNoError, getReplyMessage, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { TaskService } from '@/vantix/api/legacy/TaskService'
import { showMessage } from '../dialogs'
import { createSendOptions } from '../createSendOptions'

const isExcelFile = ({ name }: File) => hasExtension(name, ['xls', 'xlsx'])

export class ImportTasksController extends Controller {
  file?: File

  setFile(file: File): void {
    this.file = file
    validateForm([[!isExcelFile(file), LANG.XLS_OR_XLSX_ONLY]])
  }

  async importTask(): Promise<void> {
    const { file } = this
    const isValid = validateForm([
      [!file, LANG.SELECT_AN_XLS_OR_XLSX_FILE],
      [file && !isExcelFile(file), LANG.NOT_AN_EXCEL_FILE],
    ])
    if (!file || !isValid) return
    if (
      await this.sendWrite(
        'import',
        () => TaskService.importTask({ file }).then(showErrorsAndReturnReply),
        createSendOptions(),
      )
    )
      this.file = undefined
  }
}

function showErrorsAndReturnReply(reply: ApiReply): ApiReply {
  const errors = !hasNoError(reply) && Array.isArray(reply?.data) ? reply.data : []
  if (errors.length) void showMessage(getReplyMessage(reply) ?? LANG.IMPORT_PPM, errors)
  return reply
}
