// By now a unit may have been sold: what was meant for its former owner must not reach the new one.
import { currentRecord } from '@/admin/customers/currentRecord'
import { getUserDetails } from '@/admin/services/getUserDetails'
import { OutdatedError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { closeDialogs } from '@/common/ui/dialogs/openDialog'

export interface Owner {
  name?: string | null
  phone_no?: number | string | null
  email?: string | null
}

const TRAITS = ['name', 'phone_no', 'email'] as const

/**
 * Whether the owner is `now` none of those who are `known`: nothing that was known of them is so any more. Whoever has
 * only another number and e-mail is the same person.
 */
export const isNewOwner = (now: Owner, ...known: Owner[]) =>
  known.every((owner) => {
    const traits = TRAITS.filter((name) => owner[name])
    return traits.length > 0 && traits.every((name) => String(owner[name]) !== String(now[name]))
  })

export function refuseNewOwner(now: Owner, ...known: Owner[]): void {
  if (!isNewOwner(now, ...known)) return
  // What is open over the unit names the former owner.
  closeDialogs()
  throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
}

/** The unit as it is now, if it still has the owner who was `shown`. Pass a copy, since a unit on view is renewed in place. */
export async function currentUnit<Shown extends Owner & { id: number }>(shown: Shown): Promise<Shown> {
  const now = await currentRecord(shown, getUserDetails(shown.id))
  refuseNewOwner(now, shown)
  return now
}
