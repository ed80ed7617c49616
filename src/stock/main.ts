import { httpInterceptor } from '@/vantix/frame/httpInterceptor'
import { startPage } from '@/vantix/frame/startPage'

startPage({ requestSettings: httpInterceptor, loadApp: () => import('./app') })
