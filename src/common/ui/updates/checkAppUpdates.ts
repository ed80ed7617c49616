import { withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import type { ApiReply } from '@/common/http/reply'
import { settings } from '@/common/settings'
import { openDialog } from '../dialogs/openDialog'

/** Asks the person to update when the service says that this build is out of date. */
export async function checkAppUpdates(): Promise<void> {
  const build = { code: settings.APP_CODE, version_code: settings.APP_VERSION_CODE }
  const reply = await ignoreFailure(DataService.getRequest<ApiReply>(withQuery('appversion', build)))
  if (reply?.status !== 'error') return
  const link = settings.APP_STORE_URL || settings.APP_UPDATE_URL
  void openDialog(() => import('./UpdatePrompt.vue'), { link }, { size: 'sm' })
}
