import { Bell, ClipboardList, QrCode, TriangleAlert, type IconNode } from 'lucide'
import type { Component } from 'vue'
import { LANG } from '@/common/language/texts'
import { createLazyView } from '@/common/ui/lazyView'
import WorkOrderTab from './shell/WorkOrderTab.vue'

export type TabView = 'workorder' | 'complaint' | 'qr' | 'notification'

/**
 * The first tab is loaded with the page. The others are loaded after the first one is shown. All tabs then stay
 * rendered, even while they are not selected. A tab calls `useDashboard` if it must know when it is chosen or left.
 */
export const TABS: { view: TabView; label: string; icon: IconNode; screen: Component }[] = [
  { view: 'workorder', label: LANG.WORK_ORDERS, icon: ClipboardList, screen: WorkOrderTab },
  {
    view: 'complaint',
    label: LANG.SERVICE_REQUESTS,
    icon: TriangleAlert,
    screen: createLazyView(() => import('./service-requests/ServiceRequests.vue')),
  },
  { view: 'qr', label: LANG.SCAN_QR, icon: QrCode, screen: createLazyView(() => import('./look-up/LookUp.vue')) },
  {
    view: 'notification',
    label: LANG.NOTIFICATIONS,
    icon: Bell,
    screen: createLazyView(() => import('./notifications/Notifications.vue')),
  },
]
