import { parseAmount } from '@/common/format/money'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import { RecordEditor } from '@/vantix/viewer/RecordEditor'
import { StockService } from '@/stock/api/StockService'
import type { StockRecord } from '@/stock/records/item'
import { LEVELS } from '../fieldTables'

type Level = keyof typeof LEVELS

/** A level of 0 is not given. */
function checksOf(record: StockRecord, key: Level): Check[] {
  const [value, min, max] = [
    parseAmount(record[key]),
    parseAmount(record['Min Stock']),
    parseAmount(record['Max Stock']),
  ]
  return [
    [value < 0, fill(LANG.VALUE_AT_LEAST_ZERO, { name: LEVELS[key] }), key],
    [key === 'Max Stock' && max && max < min, LANG.MAX_AT_LEAST_MIN, key],
    [key === 'Min Stock' && max && min > max, LANG.MIN_AT_MOST_MAX, key],
    [key === 'Reorder Level' && value && (value < min || (max && value > max)), LANG.REORDER_BETWEEN_MIN_AND_MAX, key],
  ]
}

/** An item's stock record in one warehouse. The service takes it only whole. */
export class StockLimits extends RecordEditor<StockRecord> {
  constructor(record: StockRecord, saved: () => void, latest: () => Promise<StockRecord>) {
    super(
      record,
      (change) => StockService.updateStockByUuid({ ...this.record, ...change } as StockRecord),
      saved,
      latest,
    )
  }

  /** A level that does not fit stays on screen, and is sent along once the others make room for it. */
  async updateStock(key: Level, value: unknown): Promise<void> {
    if (value !== this.values[key]) this.edit({ [key]: parseAmount(value as number) })
    await this.saveLevels()
  }

  async saveLevels(): Promise<void> {
    const keys = this.unsavedKeys as Level[]
    if (validateForm(keys.flatMap((key) => checksOf(this.values, key))) && keys.length)
      await this.saveChange(Object.fromEntries(keys.map((key) => [key, this.values[key]])))
  }
}
