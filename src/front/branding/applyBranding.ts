// Shows a page with the name, logo and links of a partner. The page's sub-domain decides which partner.
import { encodedPath, toWebAddress } from '@/common/http/address'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { request } from '@/common/http/request'
import { settings } from '@/common/settings'
import { createElement } from '../page'
import { ADMIN_APP_PARAMETER, ADMIN_APP_NAME, adminAppLogo, isForAdminApp } from './adminApp'

/** A partner's branding file. It comes from outside, so any field can be missing or contain anything. */
type BrandingFileContent = Record<string, unknown>

/** The elements of the main page. The keys are the fields of the branding file. */
const TEXT_SELECTORS = {
  locations: '#location',
  main_heading: '#main_heading, .society_name',
  contact_phone: '#contact_phone',
  contact_mail: '#contact_mail',
  copy_right: '#copy_right',
}
const PICTURE_SELECTORS = {
  logo: '#logo_gray, #logo_gray_footer',
  logo_white: '#logo_white',
  main_image: '#main_image',
}
const LINK_SELECTORS = {
  app_store: '#app_store',
  play_store: '#play_store',
  facebook_url: '#facebook_header, #facebook_footer',
  twitter_url: '#twitter_header, #twitter_footer',
  google_plus_url: '#google_plus_header, #google_plus_footer',
  linkedin_url: '#linkedin_header, #linkedin_footer',
  youtube_url: '#youtube_header, #youtube_footer',
}

/** The ids of elements that advertise the product itself. Partners' pages don't show them. */
const PROMOTION_IDS = [
  'video-3',
  'contact-us-link',
  'req-demo-btn',
  'partner-btn',
  'contact-float-btn',
  'demo-link',
  'clients-link',
]

export function getSubDomain(address: string): string {
  const [first = '', ...rest] = address.split('.')
  if (!rest.length) return settings.DWL_DOMAIN
  return first.indexOf('//') > 0 ? first.slice(first.indexOf('//') + 2) : first
}

export async function applyBranding(): Promise<void> {
  const subDomain = getSubDomain(location.href)
  const isProductSite = subDomain === settings.DWL_DOMAIN
  if (!isProductSite) hideElements(['helpIcon'])

  const brand = await ignoreFailure(
    request<BrandingFileContent>('GET', settings.BRANDING_URL + encodedPath`${subDomain}/environment.json`),
  )
  if (brand === undefined) return
  if (!Object.keys(brand).length) return console.warn('environment file content not found !')

  // Each page has a different element for its logo, so this element tells which page it is. The address doesn't,
  // because the sign-in page is available under several names.
  const [signInLogo, homeLogo] = ['login_logo', 'home_logo'].map((id) => document.getElementById(id))
  if (signInLogo) applyBrandToSignInPage(signInLogo, brand, isProductSite)
  else if (homeLogo) applyBrandToHomePage(homeLogo, brand)
  else applyBrandToMainPage(brand, isProductSite)
}

function applyBrandToSignInPage(logoContainer: HTMLElement, brand: BrandingFileContent, isProductSite: boolean): void {
  const isAdminApp = isProductSite && isForAdminApp()
  const src = isAdminApp ? adminAppLogo() : toWebAddress(brand.logo)
  if (!src) return

  const link = createElement('a', { href: 'index.html', className: 'row' })
  if (isAdminApp) {
    link.append(createElement('img', { src, alt: '' }), ADMIN_APP_NAME)
    setProperties('#admin-app-contact', { href: `admin-contact.html?${ADMIN_APP_PARAMETER}` })
  } else {
    // If the logo can't be loaded, remove it. The style sheet then shows the product's own logo in the empty container.
    link.append(
      createElement('img', { src, alt: toText(brand.main_heading) ?? 'Start page', onerror: () => link.remove() }),
    )
  }
  logoContainer.replaceChildren(link)
}

function applyBrandToHomePage(logoContainer: HTMLElement, brand: BrandingFileContent): void {
  const src = toWebAddress(brand.logo)
  if (!src) return
  const logo = createElement('img', { src, alt: toText(brand.main_heading) ?? '', height: 48 })
  logo.style.borderRadius = '8px'
  logoContainer.replaceChildren(logo)
}

function applyBrandToMainPage(brand: BrandingFileContent, isProductSite: boolean): void {
  if (!isProductSite) hideElements(PROMOTION_IDS)
  if (Array.isArray(brand.hide_section)) hideElements(brand.hide_section)

  const applyFields = (
    selectors: Record<string, string>,
    property: string,
    convert: (value: unknown) => string | undefined,
  ) => {
    for (const [field, selector] of Object.entries(selectors)) {
      const value = convert(brand[field])
      if (value) setProperties(selector, { [property]: value })
    }
  }
  applyFields(TEXT_SELECTORS, 'textContent', toText)
  applyFields(PICTURE_SELECTORS, 'src', toWebAddress)
  applyFields(LINK_SELECTORS, 'href', toWebAddress)
  if (toText(brand.main_heading)) setProperties('#feature_heading', { textContent: `${brand.main_heading} Features` })
}

const toText = (value: unknown) => (value && typeof value !== 'object' ? String(value) : undefined)

function setProperties(selector: string, properties: object): void {
  document.querySelectorAll(selector).forEach((found) => Object.assign(found, properties))
}

function hideElements(ids: unknown[]): void {
  for (const id of ids) document.getElementById(String(id))?.toggleAttribute('hidden', true)
}
