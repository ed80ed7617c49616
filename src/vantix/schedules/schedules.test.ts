import { describe, expect, test } from 'vitest'
import { reactive } from 'vue'
import { refusal } from '@demo/core/route'
import { deepCopy } from '@/common/screen/copy'
import { demo, waitUntilSettled, startController, getShownMessages } from '@/common/testing/harness'
import type { Schedule } from '../records/pm'
import { openSiteAs } from '../work-orders/testing/atSite'
import { AddScheduleController } from './AddScheduleController'
import { CRON_LISTS, cronNumeral } from './cronLists'
import { CronSelectionController, type CronConfig } from './CronSelectionController'
import { fromCron, setCron } from './cronService'
import type { ScheduleHost } from './openSchedules'

describe('the cron picker', () => {
  function pickerOn(cron: string, config: CronConfig = { allowMultiple: true }) {
    const written: string[] = []
    const model = { read: () => written.at(-1) ?? cron, write: (text: string) => written.push(text) }
    return { written, picker: new CronSelectionController(model, config) }
  }
  const shortcut = (label: string) => CRON_LISTS.flatMap((list) => list.shortcuts).find((one) => one.label === label)!.n

  test.each([
    [1, '* * * * *', '0 * * * * ?'],
    [2, '30 * * * *', '0 30 * * * ?'],
    [3, '0 17,9 * * *', '0 0 17,9 * * ?'],
    [4, '0 9 * * 2', '0 0 9 ? * 2'],
    [5, '15 * 1,31 * *', '0 15 * 1,31 * ?'],
    [6, '0 9 * 1,7 *', '0 0 9 * 1,7 ?'],
  ])('frequency %i: "%s" is written as it was read', (base, plain, quartz) => {
    const [one, other] = [fromCron(plain, true, 'default')!, fromCron(quartz, true, 'quartz')!]
    expect([one.base, setCron(one, 'default')]).toEqual([base, plain])
    expect([other.base, setCron(other, 'quartz')]).toEqual([base, quartz])
  })

  test('the "?" of the quartz style tells a week of every day from a day', () => {
    const bases = ['0 0 9 * * ?', '0 0 9 ? * *', '0 0 9 * * *'].map((cron) => fromCron(cron, true, 'quartz')?.base)
    expect(bases).toEqual([3, 4, undefined])
  })

  test.each(['0 9 * * 1-5', '*/5 * * * *', '0 9 * * MON', '0 9 1 * 1', '0 24 * * *', '0 9, * * *', '0 9', ''])(
    '"%s" is left alone until a frequency is chosen',
    (cron) => {
      const { picker, written } = pickerOn(cron)
      expect([picker.frequency, picker.lists, written]).toEqual([undefined, [], []])
      picker.setBase(5)
      expect(written).toEqual(['0 0 1 * *'])
    },
  )

  test('another frequency starts afresh, shortcuts choose several, and the last value stays', () => {
    const { picker, written } = pickerOn('0 9 * * *')
    picker.setBase(3)
    expect(picker.toggle('hourValues', 9)).toBe(false)
    picker.toggle('hourValues', 7)
    picker.setBase(4)
    picker.repeatAfter(shortcut('WD'), 'dayValues')
    picker.setBase(6)
    picker.repeatAfter(shortcut('H'), 'monthValues')
    expect(written).toEqual(['0 7,9 * * *', '0 0 * * 0', '0 0 * * 1,2,3,4,5', '0 0 1 1 *', '0 0 1 1,7 *'])
    expect([1, 11, 12, 13, 22, 23, 30].map(cronNumeral).join()).toBe('1st,11th,12th,13th,22nd,23rd,30th')
  })

  test('in single mode a value replaces the other', () => {
    const { picker, written } = pickerOn('0 0 9,17 ? * 2', { quartz: true })
    picker.toggle('dayValues', 7)
    expect(written).toEqual(['0 0 9 ? * 7'])
  })
})

describe('the schedule dialog', () => {
  test('stores a new schedule once, and shows its host only what was accepted', async () => {
    await openSiteAs('admin')
    const pm = demo.site.graph.named('PM', 'Test the fire alarm')
    const activePm: ScheduleHost = { pm }
    const dialog = await startController(new AddScheduleController({ activePm, options: { isNew: true } }))
    const stored = () => demo.site.graph.all('SCHEDULE', { pm_uuid: pm.uuid, cron: '0 9 * * *' })
    const form = dialog.forms[0]!
    expect(activePm.schedules).toBeUndefined()

    await Promise.all([dialog.updateScheduleExpression(form), dialog.updateScheduleExpression(form)])
    expect(stored()).toMatchObject([{ name: 'Schedule', active: true, uuid: activePm.schedules![0]!.uuid }])
    await dialog.setActive(form, false)
    expect(stored()[0]!.active).toBe(false)

    demo.on('PUT ppm/v3/schedule', refusal('Locked'))
    form.values.Name = 'Mornings'
    await dialog.setActive(form, true)
    expect(getShownMessages().at(-1)).toBe('error: Locked')
    expect(form.values).toMatchObject({ Name: 'Mornings', active: false })
    expect(activePm.schedules![0]!.Name).toBeUndefined()

    await dialog.deleteSchedule(form)
    expect([stored(), activePm.schedules]).toEqual([[], []])
  })

  test("what is chosen lies over a colleague's changes, and the schedule is sent whole", async () => {
    await openSiteAs('admin')
    const { graph } = demo.site
    const pm = graph.named('PM', 'Test the fire alarm')
    const schedules = () => graph.all('SCHEDULE', { pm_uuid: pm.uuid }).map(deepCopy) as unknown as Schedule[]
    const activePm = reactive<ScheduleHost>({ pm, schedules: schedules() })
    const dialog = await startController(new AddScheduleController({ activePm }))
    const [form] = dialog.forms
    form!.values.Name = 'Mine'
    Object.assign(graph.all('SCHEDULE', { pm_uuid: pm.uuid })[0]!, { active: false, cron: '0 7 * * *' })
    activePm.schedules = schedules()
    await waitUntilSettled()
    expect(form!.values).toMatchObject({ Name: 'Mine', active: false, cron: '0 7 * * *' })

    // Nobody has told this page.
    graph.all('SCHEDULE', { pm_uuid: pm.uuid })[0]!.cron = '0 6 * * *'
    await dialog.updateScheduleExpression(form!)
    const stored = { uuid: form!.values.uuid, pm_uuid: pm.uuid, Name: 'Mine', active: false, cron: '0 6 * * *' }
    expect(demo.bodies('PUT ppm/v3/schedule')).toMatchObject([stored])
    expect([form!.values, schedules()[0]]).toMatchObject([stored, stored])
  })

  test('without an owner, one schedule is only chosen', async () => {
    const activePm: ScheduleHost = {}
    const dialog = await startController(new AddScheduleController({ activePm, options: { allowMultiple: false } }))
    dialog.addSchedule()
    dialog.forms[0]!.values.cron = '0 6 * * 1'
    await dialog.updateScheduleExpression(dialog.forms[0]!)
    await waitUntilSettled()
    expect([dialog.mayAdd, activePm.schedules![0]!.cron, demo.requests]).toEqual([false, '0 6 * * 1', []])
  })
})
