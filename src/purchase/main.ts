import { httpInterceptor } from '@/vantix/frame/httpInterceptor'
import { startPage } from '@/vantix/frame/startPage'

startPage({ rules: httpInterceptor, app: () => import('./app') })
