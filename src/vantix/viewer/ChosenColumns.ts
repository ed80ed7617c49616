import { Controller } from '@/common/screen/Controller'
import { readStoredJson } from '@/common/session/storedValue'

/** This key doesn't have the prefix of `createStoredValue`, because a sign-out removes all values with that prefix. */
const PREFERENCES_KEY = 'user_preferences'

const readPreferences = (): Record<string, unknown> => ({ ...(readStoredJson(PREFERENCES_KEY) as object) })

/** The columns that a table shows on this device, in the order in which the person added them. */
export class ChosenColumns extends Controller {
  shownColumns: string[]

  constructor(
    private readonly tableName: 'vendor_table' | 'asset_table',
    private readonly getRecords: () => readonly object[],
    defaultColumns = ['Name'],
  ) {
    super()
    const storedColumns = readPreferences()[tableName]
    this.shownColumns =
      Array.isArray(storedColumns) && storedColumns.length ? storedColumns.map(String) : defaultColumns
  }

  /** Contains the shown columns even if no loaded record has them. Otherwise the person could not remove them. */
  get availableColumns(): string[] {
    const loadedKeys = this.getRecords().flatMap((record) => Object.keys(record))
    return [...new Set([...loadedKeys.filter((key) => !key.includes('_')), ...this.shownColumns])]
  }

  toggleAndStoreColumn(key: string): void {
    this.shownColumns = this.shownColumns.includes(key)
      ? this.shownColumns.filter((other) => other !== key)
      : [...this.shownColumns, key]
    localStorage.setItem(PREFERENCES_KEY, JSON.stringify({ ...readPreferences(), [this.tableName]: this.shownColumns }))
  }
}
