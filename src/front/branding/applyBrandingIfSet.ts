import { settings } from '@/common/settings'

/** If loading the branding fails, the page keeps its standard look. */
export async function applyBrandingIfSet(): Promise<void> {
  if (settings.BRANDING_URL)
    await import('./applyBranding').then(({ applyBranding }) => applyBranding()).catch(console.warn)
}
