// The links on a resident's home page. If a link names modules, the resident can open it only with the right to read
// one of these modules.
import {
  BellRing,
  Building2,
  Calendar,
  ClipboardList,
  DoorOpen,
  Gauge,
  HandHelping,
  Headset,
  House,
  IndianRupee,
  Mail,
  Megaphone,
  ReceiptText,
  ScrollText,
  Settings,
  Ticket,
  Users,
  type IconNode,
} from 'lucide'
import type { Path } from '@/admin/routes'
import { LANG } from '@/common/language/texts'

/**
 * The last item can name several modules, separated by spaces: with `MTR MTRRDG`, the right to
 * read either one is enough. A link without it requires no module right. The items are told apart
 * by position, so a new optional one belongs at the end.
 */
export type Shortcut = readonly [path: Path, label: string, icon: IconNode, module?: string]

/**
 * The groups and their links are plain, read-only data and check no rights themselves. Each path
 * must be a known `Path`, so a renamed route shows up here as a type error. Two links may share a
 * module, as bills and the house statement do with `BILL`; they then become available together.
 */
export const SHORTCUTS: readonly { heading: string; hue: number; links: readonly Shortcut[] }[] = [
  {
    heading: LANG.MY_ACCOUNT,
    hue: 188,
    links: [
      ['/resident/bill', LANG.BILLS, ReceiptText, 'BILL'],
      ['/resident/payment', LANG.PAYMENTS, IndianRupee, 'PMT'],
      ['/resident/house-statement', LANG.HOUSE_STATEMENT, ScrollText, 'BILL'],
      ['/resident/reading', LANG.METER, Gauge, 'MTR MTRRDG'],
      ['/resident/dashboard', LANG.UNIT_DETAILS, House],
    ],
  },
  {
    heading: LANG.MY_HOUSEHOLD,
    hue: 32,
    links: [
      ['/resident/complaint', LANG.COMPLAINTS, Headset, 'COM'],
      ['/resident/pass', LANG.VISITOR_PASS, Ticket],
      ['/resident/family-member', LANG.FAMILY_MEMBERS, Users],
      ['/resident/user-staff', LANG.MY_STAFF, HandHelping],
      ['/resident/accept-reject-staff', LANG.VISITORS_AT_GATE, DoorOpen],
      ['/resident/booking', LANG.FACILITY, Calendar, 'FBK'],
    ],
  },
  {
    heading: LANG.COMMUNITY_AND_SETTINGS,
    hue: 222,
    links: [
      ['/resident/user-notice', LANG.NOTICES, Megaphone],
      ['/resident/my-society', LANG.MY_SOCIETY, Building2],
      ['/resident/message', LANG.MAIL_BOX, Mail, 'MSG SMS EML'],
      ['/resident/launched-survey', LANG.SURVEY, ClipboardList, 'SURVEY'],
      ['/resident/notification-setting', LANG.NOTIFICATIONS, BellRing],
      ['/resident/setting', LANG.SETTINGS, Settings],
    ],
  },
]
