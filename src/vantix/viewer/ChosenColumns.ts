import { Controller } from '@/common/screen/Controller'
import { readStoredJson } from '@/common/session/stored'

/** A plain key, so that it outlasts a sign-out. */
const PREFERENCES = 'user_preferences'

const preferences = (): Record<string, unknown> => ({ ...(readStoredJson(PREFERENCES) as object) })

/** Which of the records' properties a table shows on this device, in the order in which they were switched on. */
export class ChosenColumns extends Controller {
  shown: string[]

  constructor(
    private readonly table: 'vendor_table' | 'asset_table',
    private readonly records: () => readonly object[],
    atFirst = ['Name'],
  ) {
    super()
    const kept = preferences()[table]
    this.shown = Array.isArray(kept) ? kept.map(String) : atFirst
  }

  /** One that is shown stays on offer when no loaded record has it, or it could not be switched off. */
  get availableColumns(): string[] {
    const held = this.records().flatMap((record) => Object.keys(record))
    return [...new Set([...held.filter((key) => !key.includes('_')), ...this.shown])]
  }

  toggle(key: string): void {
    this.shown = this.shown.includes(key) ? this.shown.filter((other) => other !== key) : [...this.shown, key]
    localStorage.setItem(PREFERENCES, JSON.stringify({ ...preferences(), [this.table]: this.shown }))
  }
}
