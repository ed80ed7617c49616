// The purchase app's table of contents: its screens, its menu and the right that shows the entries.
import { ClipboardList, ShoppingCart } from 'lucide'
import { LANG } from '@/common/language/texts'
import type { MenuEntry, StockScreen } from '@/stock/frame/contents'

/** Each lies at `#!/<key>`, and opens for whoever has that right. */
export const SCREENS: Record<string, StockScreen> = {
  dashboard: {
    title: LANG.DASHBOARD,
    worksWithout: 'site',
    loadView: () => import('@/vantix/dashboard/DashboardFrame.vue'),
  },

  // Requests
  'purchase/request': { title: LANG.REQUEST_LIST, loadView: () => import('./requests/RequestList.vue') },
  'purchase/request/new': { title: LANG.PURCHASE_REQUEST, loadView: () => import('./requests/NewRequest.vue') },

  // Orders
  'purchase/requests/approved': { title: LANG.REQUESTS, loadView: () => import('./orders/ApprovedRequests.vue') },
  'purchase/order': { title: LANG.ORDER_LIST, loadView: () => import('./orders/OrderList.vue') },
  'purchase/order/new': { title: LANG.PURCHASE_ORDER, loadView: () => import('./orders/NewOrder.vue') },

  setup: { title: LANG.SETUP, loadView: () => import('./setup/Setup.vue') },
}

/** Where every other address leads. */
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
