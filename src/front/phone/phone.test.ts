import { expect, test, vi } from 'vitest'
import { describePictures, fakePhone } from '@/common/phone/testing/fakePhone'
import { expectLogged } from '@/common/testing/harness'
import { pageCamera } from './pageCamera'
import { startPhoneSupport } from './phoneGlue'

const SCALED = '1200x900 image/jpeg 0.7'

function openCamera(visitor?: object) {
  describePictures()
  vi.stubGlobal('Image', function () {
    return { width: 4000, height: 3000, decode: async () => {} }
  })
  const calls: unknown[][] = []
  const note =
    (name: string) =>
    (...given: unknown[]) =>
      void calls.push([name, ...given])
  const receiver = (name: string) => ({ visitor, imageUpload: note(`${name} upload`), putCamImage: note(name) })
  const phone = fakePhone()
  const camera = pageCamera(phone, {
    photo: { ...receiver('photo'), makeSnapshot3Mobile: note('snapshot') },
    identity: receiver('identity'),
    setFlashMode: note('flash'),
  })
  return { camera, phone, calls }
}

test.each([
  [3, {}, ['snapshot', SCALED, 'front'], {}],
  [1, {}, ['identity upload', SCALED, 'scan_idimage'], { id_image: SCALED }],
  ['', {}, ['photo upload', SCALED, 'scan_image'], { image: SCALED }],
  [1, undefined, ['identity', SCALED], undefined],
  [undefined, undefined, ['photo', SCALED], undefined],
])(
  'a picture for %j, with the visitor %j, reaches its receiver from both cameras',
  async (param, visitor, call, after) => {
    const { camera, phone, calls } = openCamera(visitor)
    await camera.cameraTakePicture(param, 'front')
    await camera.takePicture123(JSON.stringify({ param, tag: 'front' }))
    expect([calls, visitor]).toEqual([[call, call], after])
    expect(phone.preview.stop).toHaveBeenCalledOnce()

    phone.camera.takePicture.mockRejectedValue('No Image Selected')
    await camera.cameraTakePicture(param)
    expect(calls).toHaveLength(2)
  },
)

test.each([
  ['AUTO', [['AUTO']]],
  ['TORCH', []],
])('a preview takes the stored flash mode %s after a second', (stored, modes) => {
  vi.useFakeTimers()
  localStorage.setItem('flash', stored)
  const { camera, phone, calls } = openCamera()
  camera.startCameraAbove()
  expect(phone.preview.setFlashMode).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  expect([phone.preview.setFlashMode.mock.calls, calls]).toEqual([modes, [['flash']]])
})

test('notifications reach the screen, or the console; the back button only stops the preview', async () => {
  expectLogged(/error in displaying particular view in app/)
  const phone = fakePhone()
  const openNotification = vi.fn()
  vi.spyOn(console, 'debug').mockReturnValue()
  await startPhoneSupport({ openNotification })

  const notification = { payload: { body: 'Hello' } }
  await phone.receivePush(notification)
  openNotification.mockRejectedValue(new Error('Gone'))
  await phone.openPush({ notification, action: { type: 0 } })
  expect(openNotification.mock.calls).toEqual([[{ notification }, 'AUDIO'], [{ notification }]])
  expect(console.error).toHaveBeenCalledOnce()

  await phone.emit('backbutton')
  await phone.emit('backbutton')
  expect([phone.preview.stop.mock.calls.length, phone.exitApp.mock.calls.length]).toEqual([2, 0])
})
