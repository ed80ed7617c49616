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
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { LANG } from '@/common/language/texts'
import { createStoredValue } from '@/common/session/storedValue'

interface ScreenLink {
  route: Path
  icon: IconNode
  /** Default: the title of the screen. */
  title?: string
  /** The category with which the notice screen opens. */
  tab?: string
}

const SCREEN_LINKS: ScreenLink[] = [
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

export class SetupUiController extends AdminScreen {
  get links() {
    return SCREEN_LINKS.filter(({ route }) => this.shell.rights.canOpen(route)).map((link) => ({
      ...link,
      title: link.title ?? getScreenTitle(link.route),
      href: `#${link.route.replace(/\/:.*/, '')}`,
    }))
  }

  /** Stores the tab that the notice screen opens when it starts. The notice screen then deletes the stored value. */
  setActiveTab(tab?: string): void {
    if (tab) createStoredValue<string>('activeTab').set(tab)
  }
}
