import { setPageRules } from '@/common/http/request'
import { ownSessionQuery } from '@/common/http/sessionQuery'
import { setLanguage } from '@/common/language/setLanguage'
import { leaveForSignIn } from '@/common/session/leave'
import { readSession } from '@/common/session/session'

setPageRules({ session: () => ({ query: ownSessionQuery() }) })
if (readSession()) void setLanguage().then(() => import('./app'))
else leaveForSignIn()
