import { setPageRules } from '@/common/http/request'
import { setLanguage } from '@/common/language/setLanguage'
import { readSession } from '@/common/session/session'
import { httpRequestInterceptor } from './services/httpRequestInterceptor'
import { leaveSignedOut } from './shell/leaveSignedOut'

setPageRules(httpRequestInterceptor)
// The app's modules name texts as they load, so they wait for the table.
if (readSession()) void setLanguage().then(() => import('./app'))
else leaveSignedOut()
