// Gives a page the looks of the partner under whose sub-domain it was opened.
import { encodedPath, toWebAddress } from '@/common/http/address'
import { ignoreFailure } from '@/common/http/quietly'
import { request } from '@/common/http/request'
import { settings } from '@/common/settings'
import { create } from '../page'
import { ADMIN_APP_MARK, ADMIN_APP_NAME, adminAppLogo, isForAdminApp } from './adminApp'

/** A partner's branding file. It comes from outside, so any field may be missing or hold anything. */
type Brand = Record<string, unknown>

/** The main page's elements, by the field of the file that sets them. */
const TEXTS = {
  locations: '#location',
  main_heading: '#main_heading, .society_name',
  contact_phone: '#contact_phone',
  contact_mail: '#contact_mail',
  copy_right: '#copy_right',
}
const PICTURES = { logo: '#logo_gray, #logo_gray_footer', logo_white: '#logo_white', main_image: '#main_image' }
const LINKS = {
  app_store: '#app_store',
  play_store: '#play_store',
  facebook_url: '#facebook_header, #facebook_footer',
  twitter_url: '#twitter_header, #twitter_footer',
  google_plus_url: '#google_plus_header, #google_plus_footer',
  linkedin_url: '#linkedin_header, #linkedin_footer',
  youtube_url: '#youtube_header, #youtube_footer',
}

/** What advertises the product itself. */
const PROMOTION = [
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

export async function brandPage(): Promise<void> {
  const subDomain = getSubDomain(location.href)
  const isOwn = subDomain === settings.DWL_DOMAIN
  if (!isOwn) hideAny(['helpIcon'])

  const brand = await ignoreFailure(
    request<Brand>('GET', settings.BRANDING_URL + encodedPath`${subDomain}/environment.json`),
  )
  if (brand === undefined) return
  if (!Object.keys(brand).length) return console.warn('environment file content not found !')

  // The page is told by its logo's element and not by its address, since the sign-in page is served under several
  // names.
  const [signIn, home] = ['login_logo', 'home_logo'].map((id) => document.getElementById(id))
  if (signIn) brandSignIn(signIn, brand, isOwn)
  else if (home) brandHome(home, brand)
  else brandMainPage(brand, isOwn)
}

function brandSignIn(place: HTMLElement, brand: Brand, isOwn: boolean): void {
  const isAdminApp = isOwn && isForAdminApp()
  const src = isAdminApp ? adminAppLogo() : toWebAddress(brand.logo)
  if (!src) return

  const link = create('a', { href: 'index.html', className: 'row' })
  if (isAdminApp) {
    link.append(create('img', { src, alt: '' }), ADMIN_APP_NAME)
    setAll('#admin-app-contact', { href: `admin-contact.html?${ADMIN_APP_MARK}` })
  } else {
    // A logo that fails to load is removed. The empty place then shows the product's own, not a broken picture.
    link.append(create('img', { src, alt: textOf(brand.main_heading) ?? 'Start page', onerror: () => link.remove() }))
  }
  place.replaceChildren(link)
}

function brandHome(place: HTMLElement, brand: Brand): void {
  const src = toWebAddress(brand.logo)
  if (!src) return
  const logo = create('img', { src, alt: textOf(brand.main_heading) ?? '', height: 48 })
  logo.style.borderRadius = '8px'
  place.replaceChildren(logo)
}

function brandMainPage(brand: Brand, isOwn: boolean): void {
  if (!isOwn) hideAny(PROMOTION)
  if (Array.isArray(brand.hide_section)) hideAny(brand.hide_section)

  const apply = (table: Record<string, string>, property: string, read: (value: unknown) => string | undefined) => {
    for (const [field, selector] of Object.entries(table)) {
      const value = read(brand[field])
      if (value) setAll(selector, { [property]: value })
    }
  }
  apply(TEXTS, 'textContent', textOf)
  apply(PICTURES, 'src', toWebAddress)
  apply(LINKS, 'href', toWebAddress)
  if (textOf(brand.main_heading)) setAll('#feature_heading', { textContent: `${brand.main_heading} Features` })
}

const textOf = (value: unknown) => (value && typeof value !== 'object' ? String(value) : undefined)

function setAll(selector: string, properties: object): void {
  document.querySelectorAll(selector).forEach((found) => Object.assign(found, properties))
}

function hideAny(ids: unknown[]): void {
  for (const id of ids) document.getElementById(String(id))?.toggleAttribute('hidden', true)
}
