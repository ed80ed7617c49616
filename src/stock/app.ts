import { STOCK_CONSTANT } from '@/vantix/records/constants'
import { startApp } from './frame/startApp'
import { HOME_SCREEN, SCREENS } from './routes'
import StockShell from './shell/StockShell.vue'

startApp({
  shell: StockShell,
  screens: SCREENS,
  homeScreen: HOME_SCREEN,
  formTypes: Object.values(STOCK_CONSTANT.FORM_TYPE),
})
