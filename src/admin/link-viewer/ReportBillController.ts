import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import type { LinkParameters } from './link'
import { loadLinkedBill } from './loadLinkedBill'

export class ReportBillController extends Controller {
  readonly linkedBill = this.addController(
    new LoadedRecord(
      () => loadLinkedBill(this.link),
      ({ data }) => data,
    ),
  )
  private renderedSheets = 0

  constructor(private readonly link: LinkParameters) {
    super()
  }

  override start(): void {
    void this.linkedBill.load()
  }

  /** A headless browser saves the page as soon as `callPhantom` is called. So the call waits for the last bill. */
  onSheetRendered(): void {
    if (++this.renderedSheets === this.linkedBill.value?.bills.length) (window as RendererWindow).callPhantom?.({})
  }
}

type RendererWindow = Window & { callPhantom?: (message: object) => void }
