import { settings } from '@/common/settings'

/** Nothing waits for the branding, and a page that fails to get it keeps its own looks. */
export async function applyBrandingIfSet(): Promise<void> {
  if (settings.BRANDING_URL) await import('./brandPage').then(({ brandPage }) => brandPage()).catch(console.warn)
}
