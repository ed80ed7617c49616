import { Controller } from '@/common/screen/Controller'
import { readJson } from '@/common/session/stored'
import type { Vendor } from '../records/asset'

/** A plain key, so that it outlasts a sign-out. */
const PREFERENCES = 'user_preferences'

const preferences = (): { vendor_table?: unknown } => ({ ...(readJson(PREFERENCES) as object) })

/** Which of the vendors' properties the table shows on this device, in the order in which they were switched on. */
export class VendorColumns extends Controller {
  shown: string[]

  constructor(private readonly vendors: () => Vendor[]) {
    super()
    const { vendor_table } = preferences()
    this.shown = Array.isArray(vendor_table) ? vendor_table.map(String) : ['Name']
  }

  /** One that is shown stays on offer when no loaded vendor has it, or it could not be switched off. */
  get offered(): string[] {
    const held = this.vendors().flatMap((vendor) => Object.keys(vendor))
    return [...new Set([...held.filter((key) => !key.includes('_')), ...this.shown])]
  }

  toggle(key: string): void {
    this.shown = this.shown.includes(key) ? this.shown.filter((other) => other !== key) : [...this.shown, key]
    localStorage.setItem(PREFERENCES, JSON.stringify({ ...preferences(), vendor_table: this.shown }))
  }
}
