import { startApp } from '@/stock/frame/startApp'
import { STOCK_CONSTANT } from '@/vantix/records/constants'
import { HOME_SCREEN, SCREENS } from './routes'
import PurchaseShell from './shell/PurchaseShell.vue'

startApp({
  shell: PurchaseShell,
  screens: SCREENS,
  homeScreen: HOME_SCREEN,
  formTypes: [STOCK_CONSTANT.FORM_TYPE.ITEM_FORM],
  module: 'PPMTSK',
})
