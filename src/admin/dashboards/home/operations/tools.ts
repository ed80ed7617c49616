import type { AdminScreen } from '@/admin/shell/AdminScreen'
import { LANG } from '@/common/language/texts'
import { createLazyView } from '@/common/ui/lazyView'

const requiresAnyReadRight = (moduleKeys: string) => (user: AdminScreen) =>
  moduleKeys.split(' ').some((key) => user.hasPermission(key, 'R'))

export const TOOLS = [
  {
    key: 'own-complaints',
    label: LANG.MY_COMPLAINTS,
    isOffered: (user: AdminScreen) => user.loggedinUser.role === 'groundstaff',
    view: createLazyView(() => import('./own-complaints/OwnComplaints.vue')),
  },
  {
    key: 'collections',
    label: LANG.COLLECTIONS,
    isOffered: requiresAnyReadRight('PMT'),
    view: createLazyView(() => import('./collections/Collections.vue')),
  },
  {
    key: 'search',
    label: LANG.REPORT_BY_UNIT,
    isOffered: requiresAnyReadRight('BILL PMT MTR MTRRDG'),
    view: createLazyView(() => import('./unit/UnitReport.vue')),
  },
  {
    key: 'dues',
    label: LANG.CLUSTER_TOWER,
    isOffered: requiresAnyReadRight('BILL'),
    view: createLazyView(() => import('./dues/Dues.vue')),
  },
  {
    key: 'defaulters',
    label: LANG.DEFAULTERS,
    isOffered: requiresAnyReadRight('BILL'),
    view: createLazyView(() => import('./dues/Defaulters.vue')),
  },
  {
    key: 'complaints',
    label: LANG.COMPLAINTS,
    isOffered: requiresAnyReadRight('COM'),
    view: createLazyView(() => import('./complaints/ComplaintFeed.vue')),
  },
  {
    key: 'message',
    label: LANG.QUICK_MESSAGE,
    isOffered: (user: AdminScreen) => user.hasPermission('MSG', 'C'),
    view: createLazyView(() => import('./message/QuickMessage.vue')),
  },
  {
    key: 'notices',
    label: LANG.NOTICE,
    isOffered: () => true,
    view: createLazyView(() => import('./Notices.vue')),
  },
  {
    key: 'staff',
    label: LANG.STAFF_LIST,
    isOffered: requiresAnyReadRight('SFD'),
    view: createLazyView(() => import('./staff/StaffList.vue')),
  },
  {
    key: 'occupancy',
    label: LANG.OCCUPANCY,
    isOffered: requiresAnyReadRight('URD'),
    view: createLazyView(() => import('./occupancy/Occupancy.vue')),
  },
]
