import { STOCK_CONSTANT } from '@/vantix/records/constants'
import { startApp } from './frame/startApp'
import { HOME, SCREENS } from './routes'
import StockShell from './shell/StockShell.vue'

startApp({ shell: StockShell, screens: SCREENS, home: HOME, formTypes: Object.values(STOCK_CONSTANT.FORM_TYPE) })
