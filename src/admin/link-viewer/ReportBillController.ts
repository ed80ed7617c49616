import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/Loaded'
import type { Link } from './link'
import { linkedBill } from './linkedBill'

export class ReportBillController extends Controller {
  readonly paper = this.addController(
    new LoadedRecord(
      () => linkedBill(this.link),
      ({ data }) => data,
    ),
  )
  private drawn = 0

  constructor(private readonly link: Link) {
    super()
  }

  override start(): void {
    void this.paper.load()
  }

  /** A headless renderer captures the page when `callPhantom` is called, so that waits for the last sheet. */
  sheetDrawn(): void {
    if (++this.drawn === this.paper.value?.bills.length) (window as Rendered).callPhantom?.({})
  }
}

type Rendered = Window & { callPhantom?: (message: object) => void }
