// The screens and the menu of the purchase app.
import { ClipboardList, ShoppingCart } from 'lucide'
import { LANG } from '@/common/language/texts'
import type { MenuEntry, StockScreen } from '@/stock/frame/menu'

/** A screen's address is `#!/<key>`. */
export const SCREENS: Record<string, StockScreen> = {
  dashboard: {
    title: LANG.DASHBOARD,
    worksWithout: 'site',
    view: () => import('@/vantix/dashboard/DashboardFrame.vue'),
  },

  // Requests
  'purchase/request': { title: LANG.REQUEST_LIST, view: () => import('./requests/RequestList.vue') },
  'purchase/request/new': { title: LANG.PURCHASE_REQUEST, view: () => import('./requests/NewRequest.vue') },

  // Orders
  'purchase/requests/approved': { title: LANG.REQUESTS, view: () => import('./orders/ApprovedRequests.vue') },
  'purchase/order': { title: LANG.ORDER_LIST, view: () => import('./orders/OrderList.vue') },
  'purchase/order/new': { title: LANG.PURCHASE_ORDER, view: () => import('./orders/NewOrder.vue') },

  setup: { title: LANG.SETUP, view: () => import('./setup/Setup.vue') },
}

/** The screen that opens if the address belongs to none of the screens above. */
export const HOME_SCREEN = 'purchase/request'

export const MENU: MenuEntry[][] = [
  [
    {
      label: LANG.PURCHASE_REQUEST,
      icon: ClipboardList,
      right: ['PPMTSK', 'R'],
      to: [
        { label: `+ ${LANG.REQUEST}`, to: 'purchase/request/new' },
        { label: LANG.REQUEST_LIST, to: 'purchase/request' },
      ],
    },
    {
      label: LANG.PURCHASE_ORDER,
      icon: ShoppingCart,
      right: ['PPMTSK', 'R'],
      to: [
        { label: `+ ${LANG.ORDER_OF_GOODS}`, to: 'purchase/order/new' },
        { label: LANG.ORDER_LIST, to: 'purchase/order' },
        { label: LANG.REQUESTS, to: 'purchase/requests/approved' },
      ],
    },
  ],
]
