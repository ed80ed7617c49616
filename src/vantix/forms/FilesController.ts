import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { getNameFromAddress } from '@/common/ui/files/storedFiles'
import { toast } from '@/common/toast'
import { parseStoredList, toStoredList, type StoredList } from '../records/node'
import { uploadDocument } from './uploadDocument'

export interface FilesProps {
  files?: StoredList<string> | null
  /** Where uploads go: one of `AWS_FOLDER`. */
  folder: string
  /** Default: ten. */
  most?: number
  readonly?: boolean
  /** Nothing is stored before the host's own Save, so removing a file asks nothing. */
  draft?: boolean
}

export class FilesController extends Controller {
  constructor(
    private readonly props: FilesProps,
    private readonly changed: (files: StoredList<string>) => void,
  ) {
    super()
  }

  get addresses(): string[] {
    return parseStoredList(this.props.files)
  }

  async uploadImage(file: File): Promise<void> {
    const { folder, most = 10 } = this.props
    if (this.addresses.length >= most) return toast('error', fill(LANG.CANNOT_ADD_MORE_DOCUMENTS, { count: most }))
    const address = await uploadDocument(file, folder)
    if (address) this.changed([...this.addresses, address])
  }

  async deleteImage(address: string): Promise<void> {
    const question = {
      heading: LANG.REMOVE_FILE_QUESTION,
      lines: [getNameFromAddress(address)],
      okLabel: LANG.REMOVE,
      isDangerous: true,
    }
    if (!this.props.draft && !(await askQuestion(question))) return
    const first = this.addresses.indexOf(address)
    this.changed(toStoredList(this.addresses.filter((_, at) => at !== first)))
  }
}
