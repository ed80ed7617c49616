import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { OutdatedError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { isFlagSet, type Flag } from '@/common/society/records'

interface SwitchableRecord {
  id: number
  active: Flag
}

/**
 * Activates or deactivates a charge or a cycle. The service inverts the stored status, whatever it is. So if a
 * colleague has switched it since `shownRecord` was loaded, this throws an error instead of sending the request.
 */
export async function switchStatus(
  table: string,
  shownRecord: SwitchableRecord,
  currentRecord: Promise<SwitchableRecord>,
): Promise<unknown> {
  if (isFlagSet((await currentRecord).active) !== isFlagSet(shownRecord.active))
    throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
  return DataService.getRequest(encodedPath`switchStatus/${table}/${shownRecord.id}`)
}
