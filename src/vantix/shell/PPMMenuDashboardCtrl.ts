import type { RouteLocationResolved } from 'vue-router'
import { hasRight } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { settings } from '@/common/settings'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { MenuGroup } from '@/common/ui/frame/menu'
import { isSiteSetUp, type LinkedSite } from '../api/AuthService'
import { openSupportDesk } from '../frame/adminPages'
import { session } from '../frame/session'
import { signOut } from '../frame/signOut'
import { MENU, type MenuEntry } from '../routes'

export const getSiteLabel = ({ name, id }: LinkedSite) => `${name} | ${id}`

/** The frame of the maintenance page, with the header, the menu and the current screen. */
export class PPMMenuDashboardCtrl extends Controller {
  constructor(private readonly getRoute: () => Pick<RouteLocationResolved, 'path' | 'params' | 'meta'>) {
    super()
  }

  get loggedinUser() {
    return session.user
  }

  get site(): LinkedSite | undefined {
    return session.sites?.[String(this.getRoute().params.siteId)]
  }

  /** The lines below the name in the account menu. */
  get userDetails() {
    const { designation_name, email, phone_no } = session.user ?? {}
    return [designation_name, email, phone_no, this.site && getSiteLabel(this.site)]
  }

  /** With any right of the maintenance module, a user can open all screens. Others can only open a single record. */
  get isAdmitted(): boolean {
    const permissions = session.user?.permissions ?? []
    return permissions.some((right) => right.startsWith('PPM')) || Boolean(this.getRoute().params.sequence)
  }

  /**
   * Onboarding opens only after the latest list of sites is loaded. In the stored list, a site may still look as if it
   * were not set up.
   */
  get canShowScreen(): boolean {
    const { screen } = this.getRoute().meta
    const isOnboarding = session.siteListState === 'fresh' && Boolean(screen?.startsWith('get-started'))
    return isSiteSetUp(this.site) || isOnboarding
  }

  /** The title of the browser window. It contains the site, because a person may have a window open for each site. */
  get pageTitle(): string {
    const { meta, path } = this.getRoute()
    if (!this.site || !meta.screen) return ''
    const entry = MENU.flatMap(({ entries }) => entries).find(({ screen }) => screen === meta.screen)
    return `${entry?.label ?? path.replace(`/site/${this.site.id}/`, '').toUpperCase()} · ${this.site.name}`
  }

  get menuList(): MenuGroup[] {
    const groups = MENU.map(({ heading, entries }) => ({
      heading,
      items: entries.filter(this.canOpenEntry).map(({ label: title, icon, phoneOnly, app, screen }) => {
        const target = app
          ? { href: settings.DWL_UI_URL.replace('admin', app) }
          : { path: `/site/${this.site?.id}/${screen}` }
        return { title, icon, phoneOnly, links: [{ title, ...target }] }
      }),
    }))
    return this.site ? groups.filter(({ items }) => items.length) : []
  }

  /** The result is sorted by site number, because the keys of `session.sites` are numbers. */
  filterSites(searchTerm: string): LinkedSite[] {
    const lowerCaseTerm = searchTerm.toLowerCase()
    return Object.values(session.sites ?? {}).filter(({ name, id }) =>
      `${name}${id}`.toLowerCase().includes(lowerCaseTerm),
    )
  }

  /** Opens the same screen for another site. This needs a new window, because a page always stays with one site. */
  openSiteInNewTab({ id }: LinkedSite): void {
    window.open(location.href.replace(/\/site\/\d+\//, `/site/${id}/`))
  }

  openTicketModal(): void {
    void openSupportDesk()
  }

  openNotifications(): void {
    void openDialog(() => import('./NotificationsDialog.vue'), {})
  }

  logout(): Promise<void> {
    return signOut()
  }

  private canOpenEntry({ right }: MenuEntry): boolean {
    return hasRight(session.user?.permissions, right, 'R')
  }
}
