import type { IconNode } from 'lucide'
import { hasRight, type RightLetter } from '@/common/rights/hasRight'
import type { MenuGroup } from '@/common/ui/frame/menu'
import type { Screen } from '@/vantix/routes'

export interface StockScreen extends Screen {
  /** The page header shows the title, so the screen has no `h1` of its own. */
  title: string
  /** "warehouse" if the screen works without a warehouse. "site" if it works without a site too. */
  worksWithout?: 'site' | 'warehouse'
  /** The screen shows a list beside the open record. Such a screen is as high as the window and has its own `h1`. */
  hasPanes?: boolean
}

type RequiredRight = readonly [module: string, letter: RightLetter]

export interface MenuEntry {
  label: string
  icon: IconNode
  right: RequiredRight
  /** A screen's key, the links of a sub-menu, or another app. A link can require a `right` besides the menu entry's. */
  to: string | { label: string; to: string; right?: RequiredRight }[] | { href: string }
  /** Screens without a link. While one of them is open, this entry is marked as the current one. */
  screensWithoutLink?: string[]
}

export function createMenu(groups: readonly MenuEntry[][], permissions?: readonly string[]): MenuGroup[] {
  const isPermitted = ({ right }: { right?: RequiredRight }) => !right || hasRight(permissions, ...right)
  const toMenuItem = ({ label, icon, to, screensWithoutLink }: MenuEntry) => {
    if (typeof to === 'object' && 'href' in to) return { title: label, icon, links: [{ title: label, ...to }] }
    const links = typeof to === 'string' ? [{ label, to }] : to.filter(isPermitted)
    return {
      title: label,
      icon,
      links: links.map((link) => ({ title: link.label, path: `/${link.to}` })),
      otherRoutes: screensWithoutLink?.map((key) => `/${key}`),
    }
  }
  return groups
    .map((entries) => ({ items: entries.filter(isPermitted).map(toMenuItem) }))
    .filter(({ items }) => items.length)
}
