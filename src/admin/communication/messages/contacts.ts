import { LANG } from '@/common/language/texts'
import type { UserEntry } from '@/common/society/records'

export type Channel = 'sms' | 'email'

export interface Occupants {
  sentToOwner: boolean
  sentToTenant: boolean
}

const EMAIL_ADDRESS = /^\w+([.-]\w+)*@\w+([.-]\w+)*\.\w{2,}$/

/** For each occupant, the field of the unit's record with the contact, and the text to show if it is missing. */
const CONTACT_FIELDS = {
  sms: {
    sentToOwner: ['phone_no', LANG.NO_PHONE_MOBILE_NUMBER_FOUND],
    sentToTenant: ['alt_phone_no', LANG.TENANT_NO_PHONE_MOBILE_NUMBER_FOUND],
  },
  email: {
    sentToOwner: ['email', LANG.EMAIL_NOT_FOUND_OR_INVALID_EMAIL_FOUND],
    sentToTenant: ['alt_email', LANG.TENANT_EMAIL_NOT_FOUND_OR_INVALID_EMAIL_FOUND],
  },
} as const

/** The service identifies an owner by the unit's id, and the tenant by the same id with "_" at the end. */
const KEY_SUFFIXES = [
  ['sentToOwner', ''],
  ['sentToTenant', '_'],
] as const

/** `found` contains the phone numbers or addresses by recipient. `missing` has a text for each occupant without one. */
export function findContacts(units: readonly UserEntry[], channel: Channel, occupants: Occupants) {
  const found: Record<string, string> = {}
  const missing: string[] = []
  const chosenOccupants = KEY_SUFFIXES.filter(([occupant]) => occupants[occupant])
  for (const unit of units) {
    for (const [occupant, keySuffix] of chosenOccupants) {
      const [field, missingText] = CONTACT_FIELDS[channel][occupant]
      const contact = unit[field]
      if (contact && (channel === 'sms' || EMAIL_ADDRESS.test(contact))) found[unit.id + keySuffix] = contact
      else missing.push(`${unit.name} ${missingText}`)
    }
  }
  return { found, missing }
}

export const parsePhoneNumbers = (text: string) => [...new Set(text.split(/[\s,;]+/).filter(Boolean))]
