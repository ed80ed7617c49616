/*
 * Checks which sub-domain an address gives and what brandPage then changes on the main, sign-in
 * and home pages. Each page test puts a page into the document, lets brandAt set the settings and
 * the address and run brandPage, and then reads the document. Replies set with demo.on must be in
 * place before brandAt, which starts the request.
 */
import { httpError, Reply } from '@demo/core/route'
import { expect, test } from 'vitest'
import { demo, expectLogged, useSettings } from '@/common/testing/harness'
import { element } from '../page'
import { showPage, shown } from '../testing/plainPage'
import { brandPage, getSubDomain } from './brandPage'

const FILE = 'GET brands/:name/environment.json'
const attribute = (selector: string, name: string) => document.querySelector(selector)?.getAttribute(name)

function brandAt(subDomain: string) {
  useSettings({ BRANDING_URL: '/demo/brands/', DWL_DOMAIN: 'www' })
  // The address must still contain "localhost" here. Otherwise `replace` changes nothing and the
  // page keeps its old sub-domain.
  location.href = location.href.replace('localhost', `${subDomain}.product.example`)
  return brandPage()
}

// Everything between "//" and the first dot counts. In the second address that dot is the one in
// "login.html", so the port and path are included. The third has no dot and gives DWL_DOMAIN.
test.each([
  ['https://harbour.product.example/login.html', 'harbour'],
  ['http://localhost:8080/login.html', 'localhost:8080/login'],
  ['http://localhost/login', 'www'],
])('the sub-domain of %s is %s', (address, subDomain) => {
  expect(getSubDomain(address)).toBe(subDomain)
})

test("a partner's site shows its own texts, and nothing of the product's promotion", async () => {
  showPage('site.html')
  await brandAt('harbour')
  expect([shown('main_heading'), shown('feature_heading')]).toEqual(['Harbour Homes', 'Harbour Homes Features'])
  expect(['helpIcon', 'req-demo-btn', 'partner-form'].filter(shown)).toEqual([])
  expect([attribute('#play_store', 'href'), attribute('#app_store', 'href')]).toEqual(['/outside/store/', null])

  showPage('site.html')
  await brandAt('www')
  expect(['helpIcon', 'req-demo-btn', 'feature_heading'].map(shown)).toEqual(['Help', 'Request a demo', 'Features'])
  expect(shown('location')).toContain('Pune')
})

test('a hostile file brings in neither markup nor scripts', async () => {
  const script = 'javascript:alert(1)'
  // The object for `copy_right` is ignored, so the page keeps its own text. The odd ids in
  // `hide_section` are looked up as plain strings, so they match nothing and don't throw.
  demo.on(FILE, { main_heading: '<b>x</b>', app_store: script, logo: script, copy_right: {}, hide_section: [7, '"]'] })
  showPage('site.html')
  await brandAt('harbour')
  expect([shown('main_heading'), shown('copy_right')]).toEqual(['<b>x</b>', 'All rights reserved.'])
  expect(document.body.innerHTML).not.toContain(script)
})

test.each([httpError(404), new Reply(200, ''), new Reply(200, '<html>'), new Reply(200, '"text"'), { logo: 'data:,' }])(
  'the file %j leaves the sign-in page as it was',
  async (reply) => {
    expectLogged(/content not found/)
    demo.on(FILE, reply)
    showPage('login.html')
    const before = document.body.innerHTML
    await brandAt('harbour')
    expect(document.body.innerHTML).toBe(before)
  },
)

// The query counts only on the product's own sub-domain. Under "harbour" the link holds just a
// picture, so its text is empty, and the contact address stays as it was.
test.each([
  ['www', 'Vidivivo Ror', '/demo/brands/common/admin-app-logo.png', 'admin-contact.html?name=admin-app'],
  ['harbour', '', '/demo/brands/harbour/logo.svg', 'admin-contact.html'],
])("the administration app's sign-in under %s", async (subDomain, ...looks) => {
  showPage('login.html', '?name=admin-app')
  await brandAt(subDomain)
  expect([shown('login_logo'), attribute('#login_logo img', 'src'), attribute('aside a', 'href')]).toEqual(looks)
})

test('a home page gets only its logo', async () => {
  // With no `login_logo` element, `home_logo` selects brandHome. The heading has an id that
  // brandMainPage would fill, so its unchanged text shows that only one branch ran.
  document.body.innerHTML = '<div id="home_logo"></div><h1 id="main_heading">Own</h1>'
  await brandAt('harbour')
  expect(element('home_logo').firstChild).toMatchObject({ src: expect.stringContaining('harbour/logo'), height: 48 })
  expect(shown('main_heading')).toBe('Own')
})
