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
 * Activates or deactivates a charge or a cycle. The service inverts the stored status. So if another user has already
 * switched it since `shownRecord` was loaded, no request is sent.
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
