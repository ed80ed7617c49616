// What the tables of contents of the stock and purchase apps are made of.
import type { IconNode } from 'lucide'
import { hasRight, type Letter } from '@/common/rights/hasRight'
import type { MenuGroup } from '@/common/ui/frame/menu'
import type { Screen } from '@/vantix/routes'

export interface StockScreen extends Screen {
  /** The header shows it, so a screen brings no `h1`. */
  title: string
  /** What it can do without. Any other screen is drawn once there is a site and, in the stock app, a warehouse. */
  worksWithout?: 'site' | 'warehouse'
  /** A list beside its viewer: it is as high as the window, and does bring its `h1`. */
  panes?: boolean
}

type Right = readonly [module: string, letter: Letter]

export interface MenuEntry {
  label: string
  icon: IconNode
  right: Right
  /** One screen, a sub-menu or another app. A link without a right of its own has the entry's. */
  to: string | { label: string; to: string; right?: Right }[] | { href: string }
  /** Screens that have no link, but belong here. */
  also?: string[]
}

export function menuFor(groups: readonly MenuEntry[][], permissions?: readonly string[]): MenuGroup[] {
  const isHeld = ({ right }: { right?: Right }) => !right || hasRight(permissions, ...right)
  const itemOf = ({ label, icon, to, also }: MenuEntry) => {
    if (typeof to === 'object' && 'href' in to) return { title: label, icon, links: [{ title: label, ...to }] }
    const links = typeof to === 'string' ? [{ label, to }] : to.filter(isHeld)
    return {
      title: label,
      icon,
      links: links.map((link) => ({ title: link.label, path: `/${link.to}` })),
      also: also?.map((key) => `/${key}`),
    }
  }
  return groups.map((entries) => ({ items: entries.filter(isHeld).map(itemOf) })).filter(({ items }) => items.length)
}
