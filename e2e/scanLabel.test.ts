import { expect, test } from 'vitest'
import { press } from './controls'
import { visit } from './journey'

interface Stage {
  /** The picture that is held before the camera. */
  label?: string
  streams: MediaStream[]
}

/** Runs in the page. Everything after the camera's lens is the real thing. */
function filmTheStage() {
  const stage: Stage = Object.assign(window, { streams: [] })
  navigator.mediaDevices.getUserMedia = async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 })
    const context = canvas.getContext('2d')!
    const picture = Object.assign(new Image(), { src: stage.label })
    await picture.decode()
    setInterval(() => context.drawImage(picture, 170, 90, 300, 300), 50)
    stage.streams.push(canvas.captureStream())
    return stage.streams.at(-1)!
  }
}

test('a technician scans the labels of an asset and a location, and one that names nothing', async () => {
  const { page } = await visit({ as: 'groundstaff', deployment: 'technician', screen: 'phone' })
  const sheet = await page.context().newPage()
  await sheet.goto('/demo/labels/')
  await page.bringToFront()
  async function scan(name: string) {
    const label = await sheet.getByAltText(name).getAttribute('src')
    await page.evaluate((label) => void Object.assign(window, { label }), label)
    await page.getByRole('navigation').getByRole('button', { name: 'Scan Qr' }).click()
  }
  await page.addInitScript(filmTheStage)
  await page.goto('/staff/')

  await scan('Fire pump')
  await page.getByRole('heading', { name: 'Fire pump', exact: true }).waitFor()
  await page.getByText('Basement, next to the east ramp').waitFor()
  await page.getByRole('tabpanel', { name: 'WOs' }).getByText('Weekly check of the fire pump').waitFor()
  await page.getByRole('tab', { name: 'Details' }).click()
  expect(await page.getByRole('textbox', { name: 'Serial No' }).inputValue()).toBe('AF-2280-4471')
  await page.getByRole('tab', { name: 'Child' }).click()
  await page.getByRole('button', { name: 'Jockey pump' }).click()
  await page.getByRole('dialog').getByRole('heading', { name: 'Jockey pump' }).waitFor()
  await page.keyboard.press('Escape')

  await scan('Pump room')
  await page.getByRole('heading', { name: 'Pump room', exact: true }).waitFor()
  await page.getByRole('tabpanel', { name: 'Work Orders' }).getByText('Weekly check of the fire pump').waitFor()
  await page.getByRole('tab', { name: 'Assets' }).click()
  await page.getByRole('tabpanel', { name: 'Assets' }).getByText('Water softener').waitFor()

  await scan('Unknown code')
  await page.getByText('No Records Found !').waitFor()

  const running = await page.evaluate(() => (window as unknown as Stage).streams.map(({ active }) => active))
  expect(running).toEqual([false, false, false])
})

test('a new asset gets its label printed, and a technician scans that very label', async () => {
  const { page, demo } = await visit({ as: 'admin' })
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
  const opened = page.waitForEvent('popup')
  await press(dialog, 'Print')
  const label = await (await opened).getByAltText('Qr-code').getAttribute('src')

  const phone = (await visit({ as: 'groundstaff', deployment: 'technician', screen: 'phone', demo })).page
  await phone.addInitScript(filmTheStage)
  await phone.goto('/staff/')
  await phone.evaluate((label) => void Object.assign(window, { label }), label)
  await phone.getByRole('navigation').getByRole('button', { name: 'Scan Qr' }).click()
  await phone.getByRole('heading', { name: 'Rain water pump', exact: true }).waitFor()
})
