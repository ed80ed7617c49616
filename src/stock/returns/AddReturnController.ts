import { today } from '@/common/format/dates'
import { formatMoney, parseAmount, roundAmount, sumAmounts } from '@/common/format/money'
import { throwRecordGone, findSameRecord } from '@/common/http/currentVersion'
import { getRowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { sendFollowUpWrites, type FollowUpWrite } from '@/common/ui/dialogs/followUpWrites'
import { validateForm } from '@/common/ui/inputs/checks'
import { isSavedReply } from '@/vantix/frame/askAndSave'
import { IssueService } from '../api/IssueService'
import { ItemService } from '../api/ItemService'
import { StockService } from '../api/StockService'
import { calculateQuantityTotals } from '../lines/amounts'
import { createDateCheck, updateDateOnNewDay } from '../lines/dateWindow'
import { createRetrySafeAddition } from '../lines/createRetrySafeAddition'
import { DocumentLines, removeLastDigit, type FilledLine, type QuantityProblem } from '../lines/DocumentLines'
import { LINKED_MOVEMENT_SEND_OPTIONS } from '../lines/movementOptions'
import { employees, reasons } from '../lookups/lists'
import { toRecordChoice } from '../lookups/ChoiceList'
import { defaultWarehouse, watchDefaultWarehouse } from '../lookups/warehouses'
import type { IssueWithLines, PricedLine, Return, StoredTransaction, StoredLine } from '../records/transaction'
import { findIssue, getWarehouseIssueList } from './warehouseIssues'

export type IssuedLine = StoredLine<PricedLine>

const getReturnableQuantity = (line: IssuedLine) => sumAmounts([line.Quantity, -parseAmount(line.Return)])

/** The amount for one piece, with the tax at the time when the goods were issued. The item's tax may have changed. */
const getUnitAmount = (line: IssuedLine) =>
  parseAmount(line.Amount) / parseAmount(line.Quantity) || parseAmount(line.Price)

export function toReturnLine({ item: issuedLine, Quantity = 0 }: FilledLine<IssuedLine>): Return['line_items'][number] {
  const { _ID, Name } = issuedLine
  const uuid = issuedLine.item_id ?? issuedLine.item_uuid
  const Amount = roundAmount(getUnitAmount(issuedLine) * Quantity)
  return { _ID, item_id: uuid, item_uuid: uuid, Name, Quantity, Returnable: getReturnableQuantity(issuedLine), Amount }
}

function checkQuantity({ item }: FilledLine<IssuedLine>, typed: number): QuantityProblem | undefined {
  const isTooLarge = (quantity: number) => quantity > Math.max(0, getReturnableQuantity(item))
  if (!isTooLarge(typed)) return undefined
  return {
    text: LANG.RETURN_ABOVE_RETURNABLE,
    correctedQuantity: removeLastDigit(typed, isTooLarge),
    messageType: 'alert',
  }
}

/** The form for goods that were issued from the warehouse and are now returned. */
export class AddReturnController extends Controller {
  date = today()
  reason?: string
  readonly lines: DocumentLines<IssuedLine> = this.addController(
    new DocumentLines<IssuedLine>({
      getItems: () => this.issueWithLines?.item ?? [],
      toChoice: (line) => ({ ...toRecordChoice(line), getDetail: () => formatMoney(line.Price) }),
      checkQuantity,
    }),
  )

  private readonly warehouse_id = defaultWarehouse()!.uuid

  /** The uuid of the issue. */
  constructor(public issueUuid?: string) {
    super()
  }

  override start(): void {
    this.onEnd(updateDateOnNewDay(this))
    void reasons.loadIfNeeded()
    void employees.loadIfNeeded()
    this.onEnd(watchDefaultWarehouse(() => getWarehouseIssueList().reload()))
  }

  /** Undefined until the latest stock issues are loaded. With old data, goods could be returned twice. */
  get issueWithLines() {
    const { loading, failure } = getWarehouseIssueList()
    return loading || failure ? undefined : findIssue(this.issueUuid)
  }

  get totals() {
    const lines = this.lines.filledRows.map(toReturnLine)
    return { ...calculateQuantityTotals(lines), 'Total Amount': sumAmounts(lines.map(({ Amount }) => Amount)) }
  }

  issueOrderSelected(uuid: string | undefined): void {
    if (uuid !== this.issueUuid) this.lines.resetItemList()
    this.issueUuid = uuid
  }

  /** Returns the stored record of the returned goods, or undefined if a check failed or the service refused. */
  async returnStock(): Promise<StoredTransaction<Return> | undefined> {
    if (
      !validateForm([
        createDateCheck(this.date),
        [!this.issueWithLines, LANG.FILL_IN_THIS_FIELD, 'Issue'],
        ...this.lines.lineChecks,
      ])
    )
      return
    return (
      await this.sendWrite('save', this.sendReturn, {
        ...LINKED_MOVEMENT_SEND_OPTIONS,
        beforeRequest: this.reloadAndValidateLines,
      })
    )?.data
  }

  /** Loads the lines of the issue again before saving, because another person may have returned the same goods. */
  private async reloadAndValidateLines(): Promise<boolean> {
    const issuedLines = await this.loadIssuedLines()
    for (const row of this.lines.filledRows) row.item = findSameRecord(issuedLines, row.item) ?? throwRecordGone()
    return validateForm(this.lines.lineChecks)
  }

  private async loadIssuedLines(): Promise<IssuedLine[]> {
    const request = IssueService.getIssueOrderByUuid({ warehouse_id: this.warehouse_id, uuid: this.issueUuid! })
    const [issueWithLines] = getRowsOrThrow<IssueWithLines>(await request)
    return issueWithLines?.item ?? []
  }

  private async sendReturn() {
    const returnedQuantityWrites = this.lines.filledRows.map(({ item, Quantity }): FollowUpWrite<IssuedLine[]> => {
      const addReturned = createRetrySafeAddition(Quantity ?? 0)
      const addReturnedToLine = (line: IssuedLine) => ({ ...line, Return: addReturned(line.Return) })
      return {
        name: item.Name,
        write: (issuedLines) =>
          ItemService.updateLineItem(addReturnedToLine(findSameRecord(issuedLines, item) ?? throwRecordGone())),
      }
    })
    const reply = await StockService.returnStock({
      Date: this.date,
      Issue: this.issueUuid!,
      Reason: this.reason,
      warehouse_id: this.warehouse_id,
      line_items: this.lines.filledRows.map(toReturnLine),
      ...this.totals,
    })
    if (isSavedReply(reply))
      await sendFollowUpWrites(returnedQuantityWrites, LANG.ISSUE_NOT_UPDATED, this.loadIssuedLines)
    return reply
  }
}
