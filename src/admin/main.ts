import { setPageRules } from '@/common/http/request'
import { sendAhead } from '@/common/http/sendAhead'
import { setLanguage } from '@/common/language/setLanguage'
import { readSession } from '@/common/session/session'
import { httpRequestInterceptor } from './services/httpRequestInterceptor'
import { leaveSignedOut } from './shell/leaveSignedOut'
import { startReads } from './shell/startReads'

setPageRules(httpRequestInterceptor)
const user = readSession()
if (user) {
  // The app's modules name texts as they load, so they wait for the table.
  void setLanguage().then(() => import('./app'))
  sendAhead(startReads(user))
} else leaveSignedOut()
