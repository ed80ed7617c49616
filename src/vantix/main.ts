import { httpInterceptor } from './frame/httpInterceptor'
import { startPage } from './frame/startPage'

startPage({ rules: httpInterceptor, app: () => import('./app') })
