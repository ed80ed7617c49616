import type { Screen } from '@/admin/shell/Screen'
import { LANG } from '@/common/language/texts'
import { later } from '@/common/ui/later'

const readsAny = (modules: string) => (user: Screen) => modules.split(' ').some((key) => user.hasPermission(key, 'R'))

/** The panel's tools in their order, and who has them. Each loads when it is opened. */
export const TOOLS = [
  {
    key: 'own-complaints',
    label: LANG.MY_COMPLAINTS,
    isOffered: (user: Screen) => user.loggedinUser.role === 'groundstaff',
    view: later(() => import('./own-complaints/OwnComplaints.vue')),
  },
  {
    key: 'collections',
    label: LANG.COLLECTIONS,
    isOffered: readsAny('PMT'),
    view: later(() => import('./collections/Collections.vue')),
  },
  {
    key: 'search',
    label: LANG.REPORT_BY_UNIT,
    isOffered: readsAny('BILL PMT MTR MTRRDG'),
    view: later(() => import('./unit/UnitReport.vue')),
  },
  {
    key: 'dues',
    label: LANG.CLUSTER_TOWER,
    isOffered: readsAny('BILL'),
    view: later(() => import('./dues/Dues.vue')),
  },
  {
    key: 'defaulters',
    label: LANG.DEFAULTERS,
    isOffered: readsAny('BILL'),
    view: later(() => import('./dues/Defaulters.vue')),
  },
  {
    key: 'complaints',
    label: LANG.COMPLAINTS,
    isOffered: readsAny('COM'),
    view: later(() => import('./complaints/ComplaintFeed.vue')),
  },
  {
    key: 'message',
    label: LANG.QUICK_MESSAGE,
    isOffered: (user: Screen) => user.hasPermission('MSG', 'C'),
    view: later(() => import('./message/QuickMessage.vue')),
  },
  {
    key: 'notices',
    label: LANG.NOTICE,
    isOffered: () => true,
    view: later(() => import('./Notices.vue')),
  },
  {
    key: 'staff',
    label: LANG.STAFF_LIST,
    isOffered: readsAny('SFD'),
    view: later(() => import('./staff/StaffList.vue')),
  },
  {
    key: 'occupancy',
    label: LANG.OCCUPANCY,
    isOffered: readsAny('URD'),
    view: later(() => import('./occupancy/Occupancy.vue')),
  },
]
