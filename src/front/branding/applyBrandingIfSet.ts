import { settings } from '@/common/settings'

/** The page doesn't wait for the branding. If loading it fails, the page keeps its standard look. */
export async function applyBrandingIfSet(): Promise<void> {
  if (settings.BRANDING_URL)
    await import('./applyBranding').then(({ applyBranding }) => applyBranding()).catch(console.warn)
}
