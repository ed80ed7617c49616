import { defineAsyncComponent } from 'vue'
import type { Screen } from '@/admin/shell/Screen'
import { LANG } from '@/common/language/texts'

const readsAny = (modules: string) => (user: Screen) => modules.split(' ').some((key) => user.hasPermission(key, 'R'))

/** The panel's tools in their order, and who has them. Each loads when it is opened. */
export const TOOLS = [
  {
    key: 'own-complaints',
    label: LANG.MY_COMPLAINTS,
    isOffered: (user: Screen) => user.loggedinUser.role === 'groundstaff',
    view: defineAsyncComponent(() => import('./own-complaints/OwnComplaints.vue')),
  },
  {
    key: 'collections',
    label: LANG.COLLECTIONS,
    isOffered: readsAny('PMT'),
    view: defineAsyncComponent(() => import('./collections/Collections.vue')),
  },
  {
    key: 'search',
    label: LANG.REPORT_BY_UNIT,
    isOffered: readsAny('BILL PMT MTR MTRRDG'),
    view: defineAsyncComponent(() => import('./unit/UnitReport.vue')),
  },
  {
    key: 'dues',
    label: LANG.CLUSTER_TOWER,
    isOffered: readsAny('BILL'),
    view: defineAsyncComponent(() => import('./dues/Dues.vue')),
  },
  {
    key: 'defaulters',
    label: LANG.DEFAULTERS,
    isOffered: readsAny('BILL'),
    view: defineAsyncComponent(() => import('./dues/Defaulters.vue')),
  },
  {
    key: 'complaints',
    label: LANG.COMPLAINTS,
    isOffered: readsAny('COM'),
    view: defineAsyncComponent(() => import('./complaints/ComplaintFeed.vue')),
  },
  {
    key: 'message',
    label: LANG.QUICK_MESSAGE,
    isOffered: (user: Screen) => user.hasPermission('MSG', 'C'),
    view: defineAsyncComponent(() => import('./message/QuickMessage.vue')),
  },
  {
    key: 'notices',
    label: LANG.NOTICE,
    isOffered: () => true,
    view: defineAsyncComponent(() => import('./Notices.vue')),
  },
  {
    key: 'staff',
    label: LANG.STAFF_LIST,
    isOffered: readsAny('SFD'),
    view: defineAsyncComponent(() => import('./staff/StaffList.vue')),
  },
  {
    key: 'occupancy',
    label: LANG.OCCUPANCY,
    isOffered: readsAny('URD'),
    view: defineAsyncComponent(() => import('./occupancy/Occupancy.vue')),
  },
]
