import { setPageRequestSettings } from '@/common/http/request'
import { prefetchReplies } from '@/common/http/prefetch'
import { setLanguage } from '@/common/language/setLanguage'
import { readSession } from '@/common/session/session'
import { httpRequestInterceptor } from './services/httpRequestInterceptor'
import { leaveAfterSignOut } from './shell/leaveAfterSignOut'
import { getStartRequestPaths } from './shell/startRequests'

setPageRequestSettings(httpRequestInterceptor)
const user = readSession()
if (user) {
  // The app's modules use translated texts as soon as they are imported, so the language must be loaded first.
  void setLanguage().then(() => import('./app'))
  prefetchReplies(getStartRequestPaths(user))
} else leaveAfterSignOut()
