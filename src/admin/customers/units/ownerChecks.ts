// A unit may have been sold since it was displayed. These functions ensure that a change for the former owner never
// reaches the new one.
import { findCurrentRecord } from '@/admin/customers/findCurrentRecord'
import { getUserDetails } from '@/admin/services/getUserDetails'
import { OutdatedError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { closeDialogs } from '@/common/ui/dialogs/openDialog'

export interface Owner {
  name?: string | null
  phone_no?: number | string | null
  email?: string | null
}

const CONTACT_FIELDS = ['name', 'phone_no', 'email'] as const

/**
 * Whether the current owner or tenant is a different person from all known ones. A person counts as different only if
 * the name, the phone number and the e-mail address have all changed. Fields that were empty before are ignored.
 */
export const isDifferentPerson = (currentOwner: Owner, ...knownOwners: Owner[]) =>
  knownOwners.every((owner) => {
    const filledFields = CONTACT_FIELDS.filter((name) => owner[name])
    return filledFields.length > 0 && filledFields.every((name) => String(owner[name]) !== String(currentOwner[name]))
  })

export function abortIfPersonChanged(currentOwner: Owner, ...knownOwners: Owner[]): void {
  if (!isDifferentPerson(currentOwner, ...knownOwners)) return
  // Closes the open dialogs, because they still show the former owner.
  closeDialogs()
  throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
}

/**
 * Loads the latest version of a unit, and throws if its owner is no longer the displayed one. Pass a copy of the
 * displayed unit, because a reload changes the original.
 */
export async function loadUnitOrAbortIfSold<DisplayedUnit extends Owner & { id: number }>(
  displayedUnit: DisplayedUnit,
): Promise<DisplayedUnit> {
  const latestUnit = await findCurrentRecord(displayedUnit, getUserDetails(displayedUnit.id))
  abortIfPersonChanged(latestUnit, displayedUnit)
  return latestUnit
}
