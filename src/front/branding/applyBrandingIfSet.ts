/*
 * Loads the branding code only if BRANDING_URL is set, and logs any failure.
 */
import { settings } from '@/common/settings'

export async function applyBrandingIfSet(): Promise<void> {
  if (settings.BRANDING_URL)
    await import('./applyBranding').then(({ applyBranding }) => applyBranding()).catch(console.warn)
}
