import { parseAmount } from '@/common/format/money'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import { RecordEditor } from '@/vantix/viewer/RecordEditor'
import { StockService } from '@/stock/api/StockService'
import type { StockRecord } from '@/stock/records/item'
import { STOCK_LEVEL_LABELS } from '../fieldTables'

type Level = keyof typeof STOCK_LEVEL_LABELS

/** A level of 0 counts as not set. */
function createLevelChecks(record: StockRecord, key: Level): Check[] {
  const [value, min, max] = [
    parseAmount(record[key]),
    parseAmount(record['Min Stock']),
    parseAmount(record['Max Stock']),
  ]
  return [
    [value < 0, insertValues(LANG.VALUE_AT_LEAST_ZERO, { name: STOCK_LEVEL_LABELS[key] }), key],
    [key === 'Max Stock' && max && max < min, LANG.MAX_AT_LEAST_MIN, key],
    [key === 'Min Stock' && max && min > max, LANG.MIN_AT_MOST_MAX, key],
    [key === 'Reorder Level' && value && (value < min || (max && value > max)), LANG.REORDER_BETWEEN_MIN_AND_MAX, key],
  ]
}

/** The stock record of an item in one warehouse. A change sends the whole record, because the service requires it. */
export class StockLimits extends RecordEditor<StockRecord> {
  constructor(record: StockRecord, onSaved: () => void, loadLatest: () => Promise<StockRecord>) {
    super(
      record,
      (change) => StockService.updateStockByUuid({ ...this.record, ...change } as StockRecord),
      onSaved,
      loadLatest,
    )
  }

  /**
   * Saves a stock level. If the levels contradict each other, for example if the minimum is above the maximum, the
   * change stays on screen. It is sent when a later change has solved the problem.
   */
  async updateStock(key: Level, value: unknown): Promise<void> {
    if (value !== this.values[key]) this.addEdits({ [key]: parseAmount(value as number) })
    await this.saveChangedLevels()
  }

  async saveChangedLevels(): Promise<void> {
    const keys = this.unsavedKeys as Level[]
    if (validateForm(keys.flatMap((key) => createLevelChecks(this.values, key))) && keys.length)
      await this.saveThenShowEdits(Object.fromEntries(keys.map((key) => [key, this.values[key]])))
  }
}
