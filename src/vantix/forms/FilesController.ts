import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { getFileNameFromAddress } from '@/common/ui/files/storedFiles'
import { toast } from '@/common/toast'
import { parseStoredList, toStoredList, type StoredList } from '../records/node'
import { uploadDocument } from './uploadDocument'

export interface FilesProps {
  files?: StoredList<string> | null
  /** The folder for uploads: a value of `AWS_FOLDER`. */
  folder: string
  /** Default: ten. */
  maxFiles?: number
  readonly?: boolean
  /** If true, the files are only saved with the form's Save button, so removing a file needs no confirmation. */
  draft?: boolean
}

export class FilesController extends Controller {
  constructor(
    private readonly props: FilesProps,
    private readonly onChange: (files: StoredList<string>) => void,
  ) {
    super()
  }

  get addresses(): string[] {
    return parseStoredList(this.props.files)
  }

  async uploadImage(file: File): Promise<void> {
    const { folder, maxFiles = 10 } = this.props
    if (this.addresses.length >= maxFiles)
      return toast('error', insertValues(LANG.CANNOT_ADD_MORE_DOCUMENTS, { count: maxFiles }))
    const address = await uploadDocument(file, folder)
    if (address) this.onChange([...this.addresses, address])
  }

  async deleteImage(address: string): Promise<void> {
    const question = {
      heading: LANG.REMOVE_FILE_QUESTION,
      lines: [getFileNameFromAddress(address)],
      okLabel: LANG.REMOVE,
      isDangerous: true,
    }
    if (!this.props.draft && !(await openPrompt(question))) return
    const firstIndex = this.addresses.indexOf(address)
    this.onChange(toStoredList(this.addresses.filter((_, at) => at !== firstIndex)))
  }
}
