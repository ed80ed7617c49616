import { setPageRequestSettings } from '@/common/http/request'
import { getPageSessionQuery } from '@/common/http/sessionQuery'
import { setLanguage } from '@/common/language/setLanguage'
import { openSignIn } from '@/common/session/replacePage'
import { readSession } from '@/common/session/session'

setPageRequestSettings({ getSessionOptions: () => ({ query: getPageSessionQuery() }) })
if (readSession()) void setLanguage().then(() => import('./app'))
else openSignIn()
