import { refusal, success } from '@demo/core/route'
import { describe, expect, test } from 'vitest'
import { openScreen, openShell } from '@/admin/testing/openScreen'
import { createStoredValue } from '@/common/session/storedValue'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { DashboardNoticeController } from './DashboardNoticeController'
import type { NoticeForm } from './noticeForm'

const LOAD_NOTICES = 'GET main/v2/society/12/allNotice'
const UPLOAD = 'POST document/v1/society/12/publicupload'
const getSentBodies = (call: string) => demo.getBodies(`POST main/${call}`)
const openNotices = (path = '/notice') => openScreen(DashboardNoticeController, { path })

async function openDraft(input: Partial<NoticeForm>, path?: string) {
  const screen = await openNotices(path)
  screen.addButtonClick(input.isInformation)
  Object.assign(screen.composer.noticeObj, { subject: 'Lifts', notice: '<p>Off</p>' }, input)
  return screen
}

async function openWithFirstNotice(fields: object) {
  Object.assign(demo.site.society.notices[3]!, fields)
  const screen = await openNotices()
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
  'for the role %s at %s, with the category %s from a dashboard and the stored tab %s, lists %j',
  async (as, path, preset, tab, category) => {
    const shell = await openShell({ as, path })
    if (preset) shell.notices.parentNtcFromDsb(preset)
    if (tab) createStoredValue('activeTab').set(tab)
    await startController(new DashboardNoticeController(shell))
    expect(demo.getRequests(LOAD_NOTICES).map(({ query }) => query)).toMatchObject([{ category, page: '1' }])
    expect(createStoredValue('activeTab').get()).toBeUndefined()
  },
)

describe('the notice form', () => {
  test.each<[Partial<NoticeForm>, string]>([
    [{ subject: '', active: false }, 'Please give title for the notice'],
    [{ active: false }, 'Please specify visibility'],
    [{ by: 'CHOSEN' }, 'Please select a valid recipient'],
    [{ notice: '' }, 'Please enter notice or upload a video!'],
    [{ mode: 'VIDEO' }, 'Please enter notice or upload a video!'],
    [{ category: 'TICKER', notice: 'x'.repeat(251) }, 'Flash the notice not more than 250'],
    [{ isInformation: true }, 'Please enter the information'],
  ])('refuses an invalid notice and keeps it in the form, case %#', async (input, text) => {
    const screen = await openDraft(input)
    await screen.submitData()
    expect([getShownMessages(), getSentBodies('addNotice'), screen.page.view]).toEqual([
      [expect.stringContaining(text)],
      [],
      'create',
    ])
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
      { isInformation: true, notice: '', lines: 'a\n\nb' },
      { category: 'COMMON', notice: 'Lifts', type: 2, data: { lines: ['a', 'b'] } },
    ],
  ])('at %s, sends %j only once', async (path, input, differences) => {
    const screen = await openDraft(input, path)
    await Promise.all([screen.submitData(), screen.submitData()])
    const commonBody = {
      category: 'NOTICE',
      subject: 'Lifts',
      notice: '<p>Off</p>',
      active: 1,
      is_public: 0,
      publish: true,
    }
    expect(getSentBodies('addNotice')).toEqual([{ ...commonBody, send_to: 'both', file_urls: [], ...differences }])
    expect([screen.page.view, screen.data[0]!.subject]).toEqual(['read', 'Lifts'])
  })

  test("can't be saved while a video is being uploaded", async () => {
    const screen = await openDraft({ mode: 'VIDEO', category: 'NOTICE' })
    const finishUpload = demo.holdReplies(UPLOAD)
    void screen.composer.addVideo(new File(['x'], 'drill.final.mp4'))
    await screen.submitData()
    expect([getSentBodies('addNotice'), getShownMessages()]).toEqual([[], []])
    finishUpload()
    await waitUntilSettled()
    await screen.submitData()
    const video_urls = [expect.stringContaining('drill.final.mp4')]
    expect(getSentBodies('addNotice')).toMatchObject([{ notice: '', videoName: ['drill'], video_urls }])
  })

  test("sends the notice to the current members of a group, and to nobody if a group can't be loaded", async () => {
    const getMembersRequest = (id: number) => `GET main/group-management/groups/${id}/users`
    const screen = await openDraft({ by: 'CHOSEN' })
    screen.composer.recipients.selection.groups = [181, 182]
    expectLogged(/Pet Owners/)
    const restoreService = demo.setReply(getMembersRequest(182), refusal('Not now'))
    await screen.submitData()
    expect([getShownMessages(), getSentBodies('addNotice')]).toEqual([
      [expect.stringMatching(/^error: Pet Owners/)],
      [],
    ])

    restoreService()
    demo.setReply(getMembersRequest(181), success({ user_id: { user_ids: [103] } }))
    await screen.submitData()
    expect(getSentBodies('addNotice')).toMatchObject([{ user_ids: [103, 6, 110, 121, 135] }])
  })

  test('an update sends new files before old ones and keeps the recipients, and a refusal changes nothing', async () => {
    const { screen, row } = await openWithFirstNotice({
      file_urls: '["A.pdf","B.docx"]',
      role: ['tenant'],
      user_ids: '[6]',
    })
    demo.setReply(UPLOAD, success('{"url":"C.png"}'))
    demo.setReply('POST main/updateNotice', refusal('Locked'))
    screen.edit(row)
    await screen.composer.setFiles(new File(['x'], 'C.png'))
    screen.composer.removeImage('A.pdf')
    await screen.submitData()
    expect(getSentBodies('updateNotice')).toMatchObject([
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
])('after a deletion with the reply %j, these videos are deleted: %j', async (reply, removed) => {
  const { screen, row } = await openWithFirstNotice({ video_urls: '["a.mp4","b.mp4"]' })
  demo.setReply('DELETE main/deletenotice/4', reply)
  void screen.deleteNoticeConfirm(row)
  await answerDialog({})
  expect(getSentBodies('deleteVideo')).toEqual(removed)
})

test("stopping flash news keeps a colleague's changes, and keeps open what the person has opened meanwhile", async () => {
  const screen = await openNotices()
  const flash = screen.data.find(({ category }) => category === 'TICKER')!
  const other = screen.data.find(({ category }) => category === 'NOTICE')!
  demo.site.society.notices.find(({ id }) => id === flash.id)!.subject = 'North gate closed'
  const releaseReply = demo.holdReplies('POST main/updateNotice')
  const stopping = screen.stopFlash(flash)
  screen.viewNotice(other)
  releaseReply()
  await stopping
  expect([screen.page.view, screen.noticeObject?.id]).toEqual(['notice', other.id])
  expect(getSentBodies('updateNotice')).toMatchObject([{ subject: 'North gate closed', category: 'NOTICE' }])
})

test("an open notice is updated with the list, and a slow read report doesn't replace a view that was opened meanwhile", async () => {
  const { screen, row } = await openWithFirstNotice({})
  screen.viewNotice(row)
  demo.site.society.notices[3]!.subject = 'Corrected'
  await screen.noticePages.reload()
  expect(screen.noticeObject?.subject).toBe('Corrected')

  const releaseReply = demo.holdReplies('GET main/notice/getReadby')
  const reading = screen.getReadBy(row)
  screen.addButtonClick()
  releaseReply()
  await reading
  expect(screen.page.view).toBe('create')
})

test('stopped flash news become a notice, and a deactivated information entry keeps its text', async () => {
  const screen = await openNotices()
  await screen.stopFlash(screen.data.find(({ category }) => category === 'TICKER')!)
  await screen.activeButton('COMMON')
  await screen.deactivate(screen.data[0]!)
  expect(getSentBodies('updateNotice')).toMatchObject([
    { category: 'NOTICE', active: 1 },
    { category: 'COMMON', active: 0, notice: 'Quiet hours', data: expect.stringContaining('No drilling') },
  ])
})

test('the number of recipients who have not read a notice counts each recipient once', async () => {
  const { screen, row } = await openWithFirstNotice({ user_ids: '[103,108,152,153,154,154]' })
  await screen.getReadBy(row)
  expect([screen.page.view, screen.readers.read_count, screen.readers.unread_count]).toEqual(['detail', 3, 2])
  expect(['A-104', 'A-101'].map((unit) => Boolean(screen.readers.getResidentInfo(unit)))).toEqual([true, false])
})
