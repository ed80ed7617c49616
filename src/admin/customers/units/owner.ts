// By now a unit may have been sold: what was meant for its former owner must not reach the new one.
import { findCurrentRecord } from '@/admin/customers/currentRecord'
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
 * Whether the owner is `now` none of those who are `known`: nothing that was known of them is so any more. Whoever has
 * only another number and e-mail is the same person.
 */
export const isDifferentOwner = (currentOwner: Owner, ...knownOwners: Owner[]) =>
  knownOwners.every((owner) => {
    const filledFields = CONTACT_FIELDS.filter((name) => owner[name])
    return filledFields.length > 0 && filledFields.every((name) => String(owner[name]) !== String(currentOwner[name]))
  })

export function abortIfOwnerChanged(currentOwner: Owner, ...knownOwners: Owner[]): void {
  if (!isDifferentOwner(currentOwner, ...knownOwners)) return
  // What is open over the unit names the former owner.
  closeDialogs()
  throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
}

/** The unit as it is now, if it still has the owner who was `shown`. Pass a copy, since a unit on view is renewed in place. */
export async function loadCurrentUnit<DisplayedUnit extends Owner & { id: number }>(
  displayedUnit: DisplayedUnit,
): Promise<DisplayedUnit> {
  const latestUnit = await findCurrentRecord(displayedUnit, getUserDetails(displayedUnit.id))
  abortIfOwnerChanged(latestUnit, displayedUnit)
  return latestUnit
}
