/*
 * Starts the page and passes a function that imports the app on demand.
 */
import { httpInterceptor } from './frame/httpInterceptor'
import { startPage } from './frame/startPage'

startPage({ requestSettings: httpInterceptor, loadApp: () => import('./app') })
