import { LANG } from '@/common/language/texts'
import type { UserEntry } from '@/common/society/records'

export type Channel = 'sms' | 'email'

export interface Occupants {
  sentToOwner: boolean
  sentToTenant: boolean
}

const ADDRESS = /^\w+([.-]\w+)*@\w+([.-]\w+)*\.\w{2,}$/

/** Where each occupant's contact stands in a unit's record, and what is said of a unit without it. */
const SOURCES = {
  sms: {
    sentToOwner: ['phone_no', LANG.NO_PHONE_MOBILE_NUMBER_FOUND],
    sentToTenant: ['alt_phone_no', LANG.TENANT_NO_PHONE_MOBILE_NUMBER_FOUND],
  },
  email: {
    sentToOwner: ['email', LANG.EMAIL_NOT_FOUND_OR_INVALID_EMAIL_FOUND],
    sentToTenant: ['alt_email', LANG.TENANT_EMAIL_NOT_FOUND_OR_INVALID_EMAIL_FOUND],
  },
} as const

/** The service knows an owner by the unit's id, and its tenant by the id and "_". */
const KEY_ENDS = [
  ['sentToOwner', ''],
  ['sentToTenant', '_'],
] as const

/** The numbers or addresses by recipient, and a line for each occupant who has none. */
export function contactsOf(units: readonly UserEntry[], channel: Channel, occupants: Occupants) {
  const found: Record<string, string> = {}
  const missing: string[] = []
  const wanted = KEY_ENDS.filter(([occupant]) => occupants[occupant])
  for (const unit of units) {
    for (const [occupant, keyEnd] of wanted) {
      const [field, lack] = SOURCES[channel][occupant]
      const contact = unit[field]
      if (contact && (channel === 'sms' || ADDRESS.test(contact))) found[unit.id + keyEnd] = contact
      else missing.push(`${unit.name} ${lack}`)
    }
  }
  return { found, missing }
}

/** Numbers that were typed or pasted, each once. */
export const numbersIn = (text: string) => [...new Set(text.split(/[\s,;]+/).filter(Boolean))]
