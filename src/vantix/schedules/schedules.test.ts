import { describe, expect, test } from 'vitest'
import { reactive } from 'vue'
import { refusal } from '@demo/core/route'
import { deepCopy } from '@/common/screen/deepCopy'
import { demo, waitUntilSettled, startController, getShownMessages } from '@/common/testing/harness'
import type { Schedule } from '../records/pm'
import { openSiteAs } from '../work-orders/testing/openSiteAs'
import { AddScheduleController } from './AddScheduleController'
import { CRON_LISTS, cronNumeral } from './cronLists'
import { CronSelectionController, type CronConfig } from './CronSelectionController'
import { fromCron, setCron } from './cronService'
import type { ScheduleHost } from './openSchedules'

describe('the cron picker', () => {
  function createPicker(cron: string, config: CronConfig = { allowMultiple: true }) {
    const writtenCrons: string[] = []
    const model = { read: () => writtenCrons.at(-1) ?? cron, write: (text: string) => writtenCrons.push(text) }
    return { written: writtenCrons, picker: new CronSelectionController(model, config) }
  }
  const getShortcut = (label: string) =>
    CRON_LISTS.flatMap((list) => list.shortcuts).find((one) => one.label === label)!.stepOrExcludedIndexes

  test.each([
    [1, '* * * * *', '0 * * * * ?'],
    [2, '30 * * * *', '0 30 * * * ?'],
    [3, '0 17,9 * * *', '0 0 17,9 * * ?'],
    [4, '0 9 * * 2', '0 0 9 ? * 2'],
    [5, '15 * 1,31 * *', '0 15 * 1,31 * ?'],
    [6, '0 9 * 1,7 *', '0 0 9 * 1,7 ?'],
  ])('frequency %i: "%s" is unchanged after parsing and writing', (base, plain, quartz) => {
    const [one, other] = [fromCron(plain, true, 'default')!, fromCron(quartz, true, 'quartz')!]
    expect([one.base, setCron(one, 'default')]).toEqual([base, plain])
    expect([other.base, setCron(other, 'quartz')]).toEqual([base, quartz])
  })

  test('in the quartz style, the position of the "?" distinguishes a weekly from a daily schedule', () => {
    const bases = ['0 0 9 * * ?', '0 0 9 ? * *', '0 0 9 * * *'].map((cron) => fromCron(cron, true, 'quartz')?.base)
    expect(bases).toEqual([3, 4, undefined])
  })

  test.each(['0 9 * * 1-5', '*/5 * * * *', '0 9 * * MON', '0 9 1 * 1', '0 24 * * *', '0 9, * * *', '0 9', ''])(
    '"%s" is unchanged until the person chooses a frequency',
    (cron) => {
      const { picker, written } = createPicker(cron)
      expect([picker.frequency, picker.lists, written]).toEqual([undefined, [], []])
      picker.setBase(5)
      expect(written).toEqual(['0 0 1 * *'])
    },
  )

  test('a new frequency has default values, shortcuts choose several values, and the last value stays chosen', () => {
    const { picker, written } = createPicker('0 9 * * *')
    picker.setBase(3)
    expect(picker.toggle('hourValues', 9)).toBe(false)
    picker.toggle('hourValues', 7)
    picker.setBase(4)
    picker.repeatAfter(getShortcut('WD'), 'dayValues')
    picker.setBase(6)
    picker.repeatAfter(getShortcut('H'), 'monthValues')
    expect(written).toEqual(['0 7,9 * * *', '0 0 * * 0', '0 0 * * 1,2,3,4,5', '0 0 1 1 *', '0 0 1 1,7 *'])
    expect([1, 11, 12, 13, 22, 23, 30].map(cronNumeral).join()).toBe('1st,11th,12th,13th,22nd,23rd,30th')
  })

  test('without `allowMultiple`, a new value replaces the old one', () => {
    const { picker, written } = createPicker('0 0 9,17 ? * 2', { quartz: true })
    picker.toggle('dayValues', 7)
    expect(written).toEqual(['0 0 9 ? * 7'])
  })
})

describe('the schedule dialog', () => {
  test('stores a new schedule only once, and passes only accepted changes to the caller', async () => {
    await openSiteAs('admin')
    const pm = demo.site.graph.getByName('PM', 'Test the fire alarm')
    const activePm: ScheduleHost = { pm }
    const dialog = await startController(new AddScheduleController({ activePm, options: { isNew: true } }))
    const getStoredSchedules = () => demo.site.graph.findAll('SCHEDULE', { pm_uuid: pm.uuid, cron: '0 9 * * *' })
    const form = dialog.forms[0]!
    expect(activePm.schedules).toBeUndefined()

    await Promise.all([dialog.updateScheduleExpression(form), dialog.updateScheduleExpression(form)])
    expect(getStoredSchedules()).toMatchObject([{ name: 'Schedule', active: true, uuid: activePm.schedules![0]!.uuid }])
    await dialog.saveActiveState(form, false)
    expect(getStoredSchedules()[0]!.active).toBe(false)

    demo.setReply('PUT ppm/v3/schedule', refusal('Locked'))
    form.values.Name = 'Mornings'
    await dialog.saveActiveState(form, true)
    expect(getShownMessages().at(-1)).toBe('error: Locked')
    expect(form.values).toMatchObject({ Name: 'Mornings', active: false })
    expect(activePm.schedules![0]!.Name).toBeUndefined()

    await dialog.deleteSchedule(form)
    expect([getStoredSchedules(), activePm.schedules]).toEqual([[], []])
  })

  test('keeps unsaved edits when a colleague changes the schedule, and sends the whole schedule', async () => {
    await openSiteAs('admin')
    const { graph } = demo.site
    const pm = graph.getByName('PM', 'Test the fire alarm')
    const getStoredSchedules = () =>
      graph.findAll('SCHEDULE', { pm_uuid: pm.uuid }).map(deepCopy) as unknown as Schedule[]
    const activePm = reactive<ScheduleHost>({ pm, schedules: getStoredSchedules() })
    const dialog = await startController(new AddScheduleController({ activePm }))
    const [form] = dialog.forms
    form!.values.Name = 'Mine'
    Object.assign(graph.findAll('SCHEDULE', { pm_uuid: pm.uuid })[0]!, { active: false, cron: '0 7 * * *' })
    activePm.schedules = getStoredSchedules()
    await waitUntilSettled()
    expect(form!.values).toMatchObject({ Name: 'Mine', active: false, cron: '0 7 * * *' })

    // This change isn't passed to the dialog.
    graph.findAll('SCHEDULE', { pm_uuid: pm.uuid })[0]!.cron = '0 6 * * *'
    await dialog.updateScheduleExpression(form!)
    const stored = { uuid: form!.values.uuid, pm_uuid: pm.uuid, Name: 'Mine', active: false, cron: '0 6 * * *' }
    expect(demo.getBodies('PUT ppm/v3/schedule')).toMatchObject([stored])
    expect([form!.values, getStoredSchedules()[0]]).toMatchObject([stored, stored])
  })

  test('without an owner, the person can choose one schedule and nothing is sent', async () => {
    const activePm: ScheduleHost = {}
    const dialog = await startController(new AddScheduleController({ activePm, options: { allowMultiple: false } }))
    dialog.addSchedule()
    dialog.forms[0]!.values.cron = '0 6 * * 1'
    await dialog.updateScheduleExpression(dialog.forms[0]!)
    await waitUntilSettled()
    expect([dialog.canAdd, activePm.schedules![0]!.cron, demo.requests]).toEqual([false, '0 6 * * 1', []])
  })
})
