import { setPageRequestSettings } from '@/common/http/request'
import { prefetchReplies } from '@/common/http/sendAhead'
import { setLanguage } from '@/common/language/setLanguage'
import { readSession } from '@/common/session/session'
import { httpRequestInterceptor } from './services/httpRequestInterceptor'
import { openSignInAfterSignOut } from './shell/leaveSignedOut'
import { getStartRequests } from './shell/startReads'

setPageRequestSettings(httpRequestInterceptor)
const user = readSession()
if (user) {
  // The app's modules name texts as they load, so they wait for the table.
  void setLanguage().then(() => import('./app'))
  prefetchReplies(getStartRequests(user))
} else openSignInAfterSignOut()
