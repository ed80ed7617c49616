import {
  FileText,
  House,
  IdCard,
  Image,
  KeyRound,
  LayoutGrid,
  Link,
  ListPlus,
  Megaphone,
  Plug,
  ReceiptText,
  Settings,
  Store,
  Upload,
  UserCheck,
  UserPlus,
  Users,
  Zap,
  type IconNode,
} from 'lucide'
import { getScreenTitle, type Path } from '@/admin/routes'
import { AdminScreen } from '@/admin/shell/Screen'
import { LANG } from '@/common/language/texts'
import { storedValue } from '@/common/session/stored'

interface Entry {
  route: Path
  icon: IconNode
  /** Default: the route's. */
  title?: string
  /** The category that the notice screen is to open with. */
  tab?: string
}

const ENTRIES: Entry[] = [
  { route: '/setting', icon: Settings },
  { route: '/role-right', icon: KeyRound },
  { route: '/template', icon: FileText },
  { route: '/component', icon: LayoutGrid },
  { route: '/logo', icon: Image },
  { route: '/import', icon: Upload },
  { route: '/merchant', icon: Store },
  { route: '/setup', icon: Plug },
  { route: '/visitor/:userId?', icon: IdCard },
  { route: '/customform', icon: ListPlus },
  { route: '/add-admin', icon: UserPlus },
  { route: '/activate-users', icon: UserCheck },
  { route: '/switch-mapping-user', icon: Link },
  { route: '/my-society', icon: House },
  { route: '/advertisement', icon: Megaphone },
  { route: '/notice', icon: Zap, title: LANG.FLASH_NEWS, tab: 'TICKER' },
  { route: '/usergroup-map', icon: Users },
  { route: '/billing-service', icon: ReceiptText },
]

/** The page from which every settings screen is reached. */
export class SetupUiController extends AdminScreen {
  get entries() {
    return ENTRIES.filter(({ route }) => this.shell.rights.canOpen(route)).map((entry) => ({
      ...entry,
      title: entry.title ?? getScreenTitle(entry.route),
      href: `#${entry.route.replace(/\/:.*/, '')}`,
    }))
  }

  /** Runs as a link is followed, so before its screen starts. That screen uses the tab once. */
  setActiveTab(tab?: string): void {
    if (tab) storedValue<string>('activeTab').set(tab)
  }
}
