import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { OutdatedError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { isFlagSet, type Flag } from '@/common/society/records'

interface Switched {
  id: number
  active: Flag
}

/**
 * Switches a charge or a cycle on or off. The service turns over whatever it has, so it isn't asked when somebody else
 * has switched the record since it was `shown`.
 */
export async function switchStatus(table: string, shown: Switched, now: Promise<Switched>): Promise<unknown> {
  if (isFlagSet((await now).active) !== isFlagSet(shown.active)) throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
  return DataService.getRequest(encodedPath`switchStatus/${table}/${shown.id}`)
}
