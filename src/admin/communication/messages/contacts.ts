import { LANG } from '@/common/language/texts'
import type { UserEntry } from '@/common/society/records'

export type Channel = 'sms' | 'email'

export interface OccupantChoice {
  sentToOwner: boolean
  sentToTenant: boolean
}

const EMAIL_ADDRESS = /^\w+([.-]\w+)*@\w+([.-]\w+)*\.\w{2,}$/

const CONTACT_FIELDS_AND_ERRORS = {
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
const RECIPIENT_ID_SUFFIXES = [
  ['sentToOwner', ''],
  ['sentToTenant', '_'],
] as const

/** Returns the chosen occupants' phone numbers or valid email addresses, and an error text for each missing one. */
export function findContacts(units: readonly UserEntry[], channel: Channel, occupantChoice: OccupantChoice) {
  const contactsByRecipient: Record<string, string> = {}
  const missingContactTexts: string[] = []
  const chosenOccupants = RECIPIENT_ID_SUFFIXES.filter(([occupant]) => occupantChoice[occupant])
  for (const unit of units) {
    for (const [occupant, idSuffix] of chosenOccupants) {
      const [field, missingContactText] = CONTACT_FIELDS_AND_ERRORS[channel][occupant]
      const contact = unit[field]
      if (contact && (channel === 'sms' || EMAIL_ADDRESS.test(contact)))
        contactsByRecipient[unit.id + idSuffix] = contact
      else missingContactTexts.push(`${unit.name} ${missingContactText}`)
    }
  }
  return { contactsByRecipient, missingContactTexts }
}

export const parsePhoneNumbers = (text: string) => [...new Set(text.split(/[\s,;]+/).filter(Boolean))]
