import { refusal, success } from '@demo/core/route'
import { describe, expect, test } from 'vitest'
import { openScreen, openShell } from '@/admin/testing/openScreen'
import { storedValue } from '@/common/session/stored'
import { answerDialog, demo, expectLogged, waitUntilSettled, startController, getShownMessages } from '@/common/testing/harness'
import { DashboardNoticeController } from './DashboardNoticeController'
import type { NoticeForm } from './noticeForm'

const LIST = 'GET main/v2/society/12/allNotice'
const UPLOAD = 'POST document/v1/society/12/publicupload'
const bodies = (call: string) => demo.bodies(`POST main/${call}`)
const open = (path = '/notice') => openScreen(DashboardNoticeController, { path })

async function compose(typed: Partial<NoticeForm>, path?: string) {
  const screen = await open(path)
  screen.addButtonClick(typed.isEntry)
  Object.assign(screen.composer.noticeObj, { subject: 'Lifts', notice: '<p>Off</p>' }, typed)
  return screen
}

async function withFirstNotice(fields: object) {
  Object.assign(demo.site.society.notices[3]!, fields)
  const screen = await open()
  return { screen, row: screen.data[0]! }
}

test.each([
  ['admin', '/notice', undefined, undefined, ['NOTICE', 'TICKER']],
  ['admin', '/advertisement', undefined, undefined, ['FOOTER']],
  ['admin', '/my-society', undefined, undefined, ['COMMON']],
  ['admin', '/my-society', 'MEMBER', undefined, ['MEMBER']],
  ['admin', '/notice', 'MEMBER', 'TICKER', ['TICKER']],
  ['resident', '/my-society', 'MEMBER', undefined, ['NOTICE', 'TICKER']],
] as const)(
  '%s at %s, sent by a dashboard to %s and by the hub to %s, lists %j',
  async (as, path, preset, tab, category) => {
    const shell = await openShell({ as, path })
    if (preset) shell.notices.parentNtcFromDsb(preset)
    if (tab) storedValue('activeTab').set(tab)
    await startController(new DashboardNoticeController(shell))
    expect(demo.sent(LIST).map(({ query }) => query)).toMatchObject([{ category, page: '1' }])
    expect(storedValue('activeTab').get()).toBeUndefined()
  },
)

describe('the composer', () => {
  test.each<[Partial<NoticeForm>, string]>([
    [{ subject: '', active: false }, 'Please give title for the notice'],
    [{ active: false }, 'Please specify visibility'],
    [{ by: 'CHOSEN' }, 'Please select a valid recipient'],
    [{ notice: '' }, 'Please enter notice or upload a video!'],
    [{ mode: 'VIDEO' }, 'Please enter notice or upload a video!'],
    [{ category: 'TICKER', notice: 'x'.repeat(251) }, 'Flash the notice not more than 250'],
    [{ isEntry: true }, 'Please enter the information'],
  ])('refuses case %# and keeps the draft', async (typed, text) => {
    const screen = await compose(typed)
    await screen.submitData()
    expect([getShownMessages(), bodies('addNotice'), screen.page.view]).toEqual([[expect.stringContaining(text)], [], 'create'])
  })

  test.each<[string, Partial<NoticeForm>, object]>([
    ['/notice', {}, {}],
    ['/notice', { publish: false, is_public: true }, { publish: false, send_to: undefined, is_public: true }],
    ['/notice', { category: 'TICKER', mode: 'VIDEO', video_urls: ['a.mp4'], videoName: 'a' }, { category: 'TICKER' }],
    [
      '/advertisement',
      { active: false },
      { category: 'FOOTER', active: 0, notice: 'Advertisement', publish: false, send_to: undefined },
    ],
    ['/my-society', { category: 'FORMS', notice: '' }, { category: 'FORMS', notice: 'Useful Forms' }],
    [
      '/my-society',
      { isEntry: true, notice: '', lines: 'a\n\nb' },
      { category: 'COMMON', notice: 'Lifts', type: 2, data: { lines: ['a', 'b'] } },
    ],
  ])('at %s sends %j once', async (path, typed, differences) => {
    const screen = await compose(typed, path)
    await Promise.all([screen.submitData(), screen.submitData()])
    const usual = { category: 'NOTICE', subject: 'Lifts', notice: '<p>Off</p>', active: 1, is_public: 0, publish: true }
    expect(bodies('addNotice')).toEqual([{ ...usual, send_to: 'both', file_urls: [], ...differences }])
    expect([screen.page.view, screen.data[0]!.subject]).toEqual(['read', 'Lifts'])
  })

  test('publishes nothing until the video has arrived', async () => {
    const screen = await compose({ mode: 'VIDEO', category: 'NOTICE' })
    const arrive = demo.hold(UPLOAD)
    void screen.composer.addVideo(new File(['x'], 'drill.final.mp4'))
    await screen.submitData()
    expect([bodies('addNotice'), getShownMessages()]).toEqual([[], []])
    arrive()
    await waitUntilSettled()
    await screen.submitData()
    const video_urls = [expect.stringContaining('drill.final.mp4')]
    expect(bodies('addNotice')).toMatchObject([{ notice: '', videoName: ['drill'], video_urls }])
  })

  test('goes to a group as it is when it is published, and to nobody while a group is unknown', async () => {
    const members = (id: number) => `GET main/group-management/groups/${id}/users`
    const screen = await compose({ by: 'CHOSEN' })
    screen.composer.recipients.chosen.groups = [181, 182]
    expectLogged(/Pet Owners/)
    const mend = demo.on(members(182), refusal('Not now'))
    await screen.submitData()
    expect([getShownMessages(), bodies('addNotice')]).toEqual([[expect.stringMatching(/^error: Pet Owners/)], []])

    mend()
    demo.on(members(181), success({ user_id: { user_ids: [103] } }))
    await screen.submitData()
    expect(bodies('addNotice')).toMatchObject([{ user_ids: [103, 6, 110, 121, 135] }])
  })

  test('an update sends new files before kept ones and the old recipients; a refusal changes nothing', async () => {
    const { screen, row } = await withFirstNotice({
      file_urls: '["A.pdf","B.docx"]',
      role: ['tenant'],
      user_ids: '[6]',
    })
    demo.on(UPLOAD, success('{"url":"C.png"}'))
    demo.on('POST main/updateNotice', refusal('Locked'))
    screen.edit(row)
    await screen.composer.setFiles(new File(['x'], 'C.png'))
    screen.composer.removeImage('A.pdf')
    await screen.submitData()
    expect(bodies('updateNotice')).toMatchObject([
      { id: 4, file_urls: ['C.png', 'B.docx'], send_to: 'tenant', user_ids: '[6]' },
    ])
    expect([getShownMessages(), screen.page.view, screen.data[0]!.file_urls]).toEqual([
      ['error: Locked'],
      'update',
      ['A.pdf', 'B.docx'],
    ])
  })
})

test.each([
  [success(), [{ url: 'a.mp4' }]],
  [refusal('No'), []],
])('a delete answered %j removes the videos %j', async (reply, removed) => {
  const { screen, row } = await withFirstNotice({ video_urls: '["a.mp4","b.mp4"]' })
  demo.on('DELETE main/deletenotice/4', reply)
  void screen.deleteNoticeConfirm(row)
  await answerDialog({})
  expect(bodies('deleteVideo')).toEqual(removed)
})

test('a slow stop of a flash keeps what a colleague has changed, and leaves open what is read since', async () => {
  const screen = await open()
  const flash = screen.data.find(({ category }) => category === 'TICKER')!
  const other = screen.data.find(({ category }) => category === 'NOTICE')!
  demo.site.society.notices.find(({ id }) => id === flash.id)!.subject = 'North gate closed'
  const answer = demo.hold('POST main/updateNotice')
  const stopping = screen.stopFlash(flash)
  screen.viewNotice(other)
  answer()
  await stopping
  expect([screen.page.view, screen.noticeObject?.id]).toEqual(['notice', other.id])
  expect(bodies('updateNotice')).toMatchObject([{ subject: 'North gate closed', category: 'NOTICE' }])
})

test('the notice on view follows the list, and a late read report leaves the next view open', async () => {
  const { screen, row } = await withFirstNotice({})
  screen.viewNotice(row)
  demo.site.society.notices[3]!.subject = 'Corrected'
  await screen.pages.reload()
  expect(screen.noticeObject?.subject).toBe('Corrected')

  const answer = demo.hold('GET main/notice/getReadby')
  const reading = screen.getReadBy(row)
  screen.addButtonClick()
  answer()
  await reading
  expect(screen.page.view).toBe('create')
})

test('a stopped flash becomes a notice, and a deactivated entry keeps its body', async () => {
  const screen = await open()
  await screen.stopFlash(screen.data.find(({ category }) => category === 'TICKER')!)
  await screen.activeButton('COMMON')
  await screen.deactivate(screen.data[0]!)
  expect(bodies('updateNotice')).toMatchObject([
    { category: 'NOTICE', active: 1 },
    { category: 'COMMON', active: 0, notice: 'Quiet hours', data: expect.stringContaining('No drilling') },
  ])
})

test('those who have not read are counted among the recipients, each once', async () => {
  const { screen, row } = await withFirstNotice({ user_ids: '[103,108,152,153,154,154]' })
  await screen.getReadBy(row)
  expect([screen.page.view, screen.readers.read_count, screen.readers.unread_count]).toEqual(['detail', 3, 2])
  expect(['A-104', 'A-101'].map((unit) => Boolean(screen.readers.getResidentInfo(unit)))).toEqual([true, false])
})
