import { expect, test } from 'vitest'
import { press } from './controls'
import { openPage } from './journey'

interface FakeCamera {
  /** The picture of the label in front of the camera. */
  label?: string
  streams: MediaStream[]
}

/** Runs in the page. Replaces only the camera: the app reads the label with its usual code. */
function installFakeCamera() {
  const camera: FakeCamera = Object.assign(window, { streams: [] })
  navigator.mediaDevices.getUserMedia = async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 })
    const context = canvas.getContext('2d')!
    const picture = Object.assign(new Image(), { src: camera.label })
    await picture.decode()
    setInterval(() => context.drawImage(picture, 170, 90, 300, 300), 50)
    camera.streams.push(canvas.captureStream())
    return camera.streams.at(-1)!
  }
}

test('a technician scans the labels of an asset and a location, and an unknown label', async () => {
  const { page } = await openPage({ as: 'groundstaff', deployment: 'technician', screen: 'phone' })
  const labelSheet = await page.context().newPage()
  await labelSheet.goto('/demo/labels/')
  await page.bringToFront()
  async function scanLabel(name: string) {
    const label = await labelSheet.getByAltText(name).getAttribute('src')
    await page.evaluate((label) => void Object.assign(window, { label }), label)
    await page.getByRole('navigation').getByRole('button', { name: 'Scan Qr' }).click()
  }
  await page.addInitScript(installFakeCamera)
  await page.goto('/staff/')

  await scanLabel('Fire pump')
  await page.getByRole('heading', { name: 'Fire pump', exact: true }).waitFor()
  await page.getByText('Basement, next to the east ramp').waitFor()
  await page.getByRole('tabpanel', { name: 'WOs' }).getByText('Weekly check of the fire pump').waitFor()
  await page.getByRole('tab', { name: 'Details' }).click()
  expect(await page.getByRole('textbox', { name: 'Serial No' }).inputValue()).toBe('AF-2280-4471')
  await page.getByRole('tab', { name: 'Child' }).click()
  await page.getByRole('button', { name: 'Jockey pump' }).click()
  await page.getByRole('dialog').getByRole('heading', { name: 'Jockey pump' }).waitFor()
  await page.keyboard.press('Escape')

  await scanLabel('Pump room')
  await page.getByRole('heading', { name: 'Pump room', exact: true }).waitFor()
  await page.getByRole('tabpanel', { name: 'Work Orders' }).getByText('Weekly check of the fire pump').waitFor()
  await page.getByRole('tab', { name: 'Assets' }).click()
  await page.getByRole('tabpanel', { name: 'Assets' }).getByText('Water softener').waitFor()

  await scanLabel('Unknown code')
  await page.getByText('No Records Found !').waitFor()

  const activeStreams = await page.evaluate(() => (window as unknown as FakeCamera).streams.map(({ active }) => active))
  expect(activeStreams).toEqual([false, false, false])
})

test('the label of a new asset is printed, and a technician can scan it', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  await page.goto('/vantix/#!/site/12/work-order')
  await page.getByRole('link', { name: 'Asset', exact: true }).click()
  await page.getByRole('button', { name: 'Add Asset' }).click()
  const dialog = page.getByRole('dialog').last()
  await dialog.getByRole('textbox', { name: 'Name' }).fill('Rain water pump')
  await dialog.getByRole('button', { name: 'Select Location' }).click()
  await page.getByRole('dialog', { name: 'Pick Location' }).getByText('Main gate').dblclick()
  await dialog.getByRole('button', { name: 'Add Asset' }).click()
  await page.getByRole('button', { name: /^Rain water pump.*Main gate/ }).waitFor()

  await page.getByRole('button', { name: 'Print Qr' }).click()
  await dialog.getByPlaceholder('Search Asset...').fill('rain')
  await page.getByRole('option', { name: /^Rain water pump \[AST-/ }).click()
  const printWindow = page.waitForEvent('popup')
  await press(dialog, 'Print')
  const label = await (await printWindow).getByAltText('Qr-code').getAttribute('src')

  const phone = (await openPage({ as: 'groundstaff', deployment: 'technician', screen: 'phone', demo })).page
  await phone.addInitScript(installFakeCamera)
  await phone.goto('/staff/')
  await phone.evaluate((label) => void Object.assign(window, { label }), label)
  await phone.getByRole('navigation').getByRole('button', { name: 'Scan Qr' }).click()
  await phone.getByRole('heading', { name: 'Rain water pump', exact: true }).waitFor()
})
