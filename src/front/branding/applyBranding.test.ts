import { httpError, Reply } from '@demo/core/route'
import { expect, test } from 'vitest'
import { demo, expectLogged, useSettings } from '@/common/testing/harness'
import { getElement } from '../page'
import { showPage, getVisibleText } from '../testing/plainPage'
import { applyBranding, getSubDomain } from './applyBranding'

const BRANDING_FILE_REQUEST = 'GET brands/:name/environment.json'
const getAttribute = (selector: string, name: string) => document.querySelector(selector)?.getAttribute(name)

function applyBrandingAt(subDomain: string) {
  useSettings({ BRANDING_URL: '/demo/brands/', DWL_DOMAIN: 'www' })
  location.href = location.href.replace('localhost', `${subDomain}.product.example`)
  return applyBranding()
}

test.each([
  ['https://harbour.product.example/login.html', 'harbour'],
  ['http://localhost:8080/login.html', 'localhost:8080/login'],
  ['http://localhost/login', 'www'],
])('the sub-domain of %s is %s', (address, subDomain) => {
  expect(getSubDomain(address)).toBe(subDomain)
})

test("a partner's site shows the partner's texts and hides the product's advertising", async () => {
  showPage('site.html')
  await applyBrandingAt('harbour')
  expect([getVisibleText('main_heading'), getVisibleText('feature_heading')]).toEqual([
    'Harbour Homes',
    'Harbour Homes Features',
  ])
  expect(['helpIcon', 'req-demo-btn', 'partner-form'].filter(getVisibleText)).toEqual([])
  expect([getAttribute('#play_store', 'href'), getAttribute('#app_store', 'href')]).toEqual(['/outside/store/', null])

  showPage('site.html')
  await applyBrandingAt('www')
  expect(['helpIcon', 'req-demo-btn', 'feature_heading'].map(getVisibleText)).toEqual([
    'Help',
    'Request a demo',
    'Features',
  ])
  expect(getVisibleText('location')).toContain('Pune')
})

test('a malicious branding file can add neither markup nor scripts', async () => {
  const script = 'javascript:alert(1)'
  demo.setReply(BRANDING_FILE_REQUEST, {
    main_heading: '<b>x</b>',
    app_store: script,
    logo: script,
    copy_right: {},
    hide_section: [7, '"]'],
  })
  showPage('site.html')
  await applyBrandingAt('harbour')
  expect([getVisibleText('main_heading'), getVisibleText('copy_right')]).toEqual(['<b>x</b>', 'All rights reserved.'])
  expect(document.body.innerHTML).not.toContain(script)
})

test.each([httpError(404), new Reply(200, ''), new Reply(200, '<html>'), new Reply(200, '"text"'), { logo: 'data:,' }])(
  'the invalid branding file %j does not change the sign-in page',
  async (reply) => {
    expectLogged(/content not found/)
    demo.setReply(BRANDING_FILE_REQUEST, reply)
    showPage('login.html')
    const before = document.body.innerHTML
    await applyBrandingAt('harbour')
    expect(document.body.innerHTML).toBe(before)
  },
)

test.each([
  ['www', 'Vidivivo Ror', '/demo/brands/common/admin-app-logo.png', 'admin-contact.html?name=admin-app'],
  ['harbour', '', '/demo/brands/harbour/logo.svg', 'admin-contact.html'],
])('the sign-in page of the administration app on the sub-domain %s', async (subDomain, ...looks) => {
  showPage('login.html', '?name=admin-app')
  await applyBrandingAt(subDomain)
  expect([
    getVisibleText('login_logo'),
    getAttribute('#login_logo img', 'src'),
    getAttribute('aside a', 'href'),
  ]).toEqual(looks)
})

test('on a home page, only the logo changes', async () => {
  document.body.innerHTML = '<div id="home_logo"></div><h1 id="main_heading">Own</h1>'
  await applyBrandingAt('harbour')
  expect(getElement('home_logo').firstChild).toMatchObject({ src: expect.stringContaining('harbour/logo'), height: 48 })
  expect(getVisibleText('main_heading')).toBe('Own')
})
