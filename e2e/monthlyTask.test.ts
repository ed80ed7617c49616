import { tasks } from '@demo/tasks/records'
import { expect, test } from 'vitest'
import { formatDate } from '@/common/format/dates'
import { press } from './controls'
import { openPage } from './journey'

test('a monthly task is scheduled, shows on the calendar, and one of its dates is closed', async () => {
  const { page, demo } = await openPage({ as: 'admin' })
  const now = new Date()
  const getFirstDay = (monthOffset: number) => new Date(now.getFullYear(), now.getMonth() + monthOffset)

  await page.goto('/vantix/#!/site/12/unlisted/tasks')
  await page.getByRole('tab', { name: 'PPM Schedule' }).click()
  await press(page, 'Schedule')
  await page.getByRole('textbox', { name: 'Task', exact: true }).fill('Flush the tanks')
  await page.getByRole('tab', { name: 'Calendar' }).click()
  await press(page, 'Keep Editing')
  await page.getByLabel('Start Date').fill(formatDate(getFirstDay(-1), 'YYYY-MM-DD'))
  await page.getByLabel('Frequency').selectOption({ label: 'Monthly' })
  await page.getByLabel('Email Id').fill('desk@demo.example')
  await page.getByLabel('Phone No').fill('9876543210')
  await press(page, 'Save')
  await page.getByRole('row', { name: /Flush the tanks/ }).waitFor()

  await page.getByRole('tab', { name: 'Calendar' }).click()
  await page.getByRole('button', { name: `Task List ${formatDate(getFirstDay(0))}` }).click()
  await page.getByRole('button', { name: /Flush the tanks OPEN/ }).click()
  await page.getByRole('tab', { name: 'Edit' }).click()
  await page.getByLabel('Task Status').selectOption({ label: 'Close' })
  await press(page, 'Save')
  await page.getByRole('button', { name: /Flush the tanks CLOSE/ }).waitFor()
  expect(tasks(demo.site).at(-1)).toMatchObject({ status: 'DONE', date: formatDate(getFirstDay(0), 'YYYY-MM-DD') })
})
