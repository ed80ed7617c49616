import type { AdminScreen } from '@/admin/shell/Screen'
import { LANG } from '@/common/language/texts'
import { loadViewLater } from '@/common/ui/later'

const readsAny = (modules: string) => (user: AdminScreen) =>
  modules.split(' ').some((key) => user.hasPermission(key, 'R'))

/** The panel's tools in their order, and who has them. Each loads when it is opened. */
export const TOOLS = [
  {
    key: 'own-complaints',
    label: LANG.MY_COMPLAINTS,
    isOffered: (user: AdminScreen) => user.loggedinUser.role === 'groundstaff',
    view: loadViewLater(() => import('./own-complaints/OwnComplaints.vue')),
  },
  {
    key: 'collections',
    label: LANG.COLLECTIONS,
    isOffered: readsAny('PMT'),
    view: loadViewLater(() => import('./collections/Collections.vue')),
  },
  {
    key: 'search',
    label: LANG.REPORT_BY_UNIT,
    isOffered: readsAny('BILL PMT MTR MTRRDG'),
    view: loadViewLater(() => import('./unit/UnitReport.vue')),
  },
  {
    key: 'dues',
    label: LANG.CLUSTER_TOWER,
    isOffered: readsAny('BILL'),
    view: loadViewLater(() => import('./dues/Dues.vue')),
  },
  {
    key: 'defaulters',
    label: LANG.DEFAULTERS,
    isOffered: readsAny('BILL'),
    view: loadViewLater(() => import('./dues/Defaulters.vue')),
  },
  {
    key: 'complaints',
    label: LANG.COMPLAINTS,
    isOffered: readsAny('COM'),
    view: loadViewLater(() => import('./complaints/ComplaintFeed.vue')),
  },
  {
    key: 'message',
    label: LANG.QUICK_MESSAGE,
    isOffered: (user: AdminScreen) => user.hasPermission('MSG', 'C'),
    view: loadViewLater(() => import('./message/QuickMessage.vue')),
  },
  {
    key: 'notices',
    label: LANG.NOTICE,
    isOffered: () => true,
    view: loadViewLater(() => import('./Notices.vue')),
  },
  {
    key: 'staff',
    label: LANG.STAFF_LIST,
    isOffered: readsAny('SFD'),
    view: loadViewLater(() => import('./staff/StaffList.vue')),
  },
  {
    key: 'occupancy',
    label: LANG.OCCUPANCY,
    isOffered: readsAny('URD'),
    view: loadViewLater(() => import('./occupancy/Occupancy.vue')),
  },
]
