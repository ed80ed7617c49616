import '@/common/ui/style/app.css'
import { setPageRules } from '@/common/http/request'
import { setLanguage } from '@/common/language/setLanguage'
import { httpInterceptor } from '@/vantix/frame/httpInterceptor'

setPageRules(httpInterceptor)
// The app's modules name texts as they load, so they wait for the table.
void setLanguage().then(() => import('./app'))
