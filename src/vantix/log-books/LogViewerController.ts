import { isSameId } from '@/common/format/lookupMaps'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { FormService } from '../api/FormService'
import { FORM_TYPE } from '../records/constants'
import { parseForm, type PPMForm, type StoredForm } from '../records/form'
import { parseStoredList } from '../records/node'

export interface LogViewerProps {
  /** The object whose log books are shown, such as an asset. */
  formData: { _ID: number; uuid: string; _log_forms?: number[] | null }
  /** Called with the new list when a log book was attached to the object. Must save the list. */
  updateObject: (change: { _log_forms: number[] }) => unknown
}

const parseAndSortLogBooks = (reply: unknown) =>
  getRowsIfList<StoredForm>(reply)
    ?.map(parseForm)
    .sort((one, other) => one.id - other.id)

/** Lists the site's log books and opens one of them for an asset or another record. */
export class LogViewerController extends Controller {
  readonly books = this.addController(
    new LoadedRecord(() => FormService.getAllForm({ type: [FORM_TYPE.LOG] }), parseAndSortLogBooks),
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

  attachAndOpenBook(book: PPMForm): void {
    const { formData, updateObject } = this.props
    if (!this.isAttached(book))
      updateObject({ _log_forms: [...new Set([...parseStoredList(formData._log_forms), book.id])] })
    this.chosenBook = book
  }
}
