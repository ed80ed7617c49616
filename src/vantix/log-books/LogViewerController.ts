import { isSameId } from '@/common/format/lookupMaps'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { FormService } from '../api/FormService'
import { FORM_TYPE } from '../records/constants'
import { parseForm, type PPMForm, type StoredForm } from '../records/form'
import { parseStoredList } from '../records/node'

export interface LogViewerProps {
  /** The object whose books are shown. */
  formData: { _ID: number; uuid: string; _log_forms?: number[] | null }
  /** Saves this change of the object. */
  updateObject: (change: { _log_forms: number[] }) => unknown
}

const parseBooks = (reply: unknown) =>
  getRowsIfList<StoredForm>(reply)
    ?.map(parseForm)
    .sort((one, other) => one.id - other.id)

/** Lists the site's log books and opens one of them for an object. */
export class LogViewerController extends Controller {
  readonly books = this.addController(
    new LoadedRecord(() => FormService.getAllForm({ type: [FORM_TYPE.LOG] }), parseBooks),
  )
  chosenBook?: PPMForm

  constructor(private readonly props: LogViewerProps) {
    super()
  }

  override start(): void {
    void this.books.load()
  }

  isAttached({ id }: PPMForm): boolean {
    return parseStoredList(this.props.formData._log_forms).some((attachedId) => isSameId(attachedId, id))
  }

  /** Also attaches the log book to the object, and saves that. */
  chooseBook(book: PPMForm): void {
    const { formData, updateObject } = this.props
    if (!this.isAttached(book))
      updateObject({ _log_forms: [...new Set([...parseStoredList(formData._log_forms), book.id])] })
    this.chosenBook = book
  }
}
