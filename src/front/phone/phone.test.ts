/*
 * Checks the page camera and the phone features against a fake phone. openCamera replaces drawing
 * and image loading, and records the calls to the receivers in one list, so that a test can
 * compare both their order and their arguments. The camera tests cover delivery and flash mode,
 * and the last test sends push and back button events.
 */
import { expect, test, vi } from 'vitest'
import { drawPicturesAsText, fakePhone } from '@/common/phone/testing/fakePhone'
import { expectLogged } from '@/common/testing/harness'
import { createPageCamera } from './pageCamera'
import { startPhoneFeatures } from './phoneFeatures'

/**
 * The fake image of 4000x3000 is scaled by 0.3. The faked drawing returns this text in place of
 * picture data.
 */
const SCALED_PICTURE = '1200x900 image/jpeg 0.7'

function openCamera(visitor?: object) {
  drawPicturesAsText()
  vi.stubGlobal('Image', function () {
    return { width: 4000, height: 3000, decode: async () => {} }
  })
  const calls: unknown[][] = []
  const recordCall =
    (name: string) =>
    (...args: unknown[]) =>
      void calls.push([name, ...args])
  // Both receivers share one `visitor`, so the test sees which field was filled, whichever
  // receiver was used.
  const receiver = (name: string) => ({
    visitor,
    imageUpload: recordCall(`${name} upload`),
    putCamImage: recordCall(name),
  })
  const phone = fakePhone()
  const camera = createPageCamera(phone, {
    photo: { ...receiver('photo'), makeSnapshot3Mobile: recordCall('snapshot') },
    identity: receiver('identity'),
    setFlashMode: recordCall('flash'),
  })
  return { camera, phone, calls }
}

// Only 3 passes the tag on and leaves the visitor alone. Of the others, 1 is truthy and means an
// identity document, while an empty or undefined parameter means a photo. Without a visitor, the
// picture goes to putCamImage.
test.each([
  [3, {}, ['snapshot', SCALED_PICTURE, 'front'], {}],
  [1, {}, ['identity upload', SCALED_PICTURE, 'scan_idimage'], { id_image: SCALED_PICTURE }],
  ['', {}, ['photo upload', SCALED_PICTURE, 'scan_image'], { image: SCALED_PICTURE }],
  [1, undefined, ['identity', SCALED_PICTURE], undefined],
  [undefined, undefined, ['photo', SCALED_PICTURE], undefined],
])(
  'a picture with the parameter %j and the visitor %j reaches the right receiver from both cameras',
  async (param, visitor, call, after) => {
    const { camera, phone, calls } = openCamera(visitor)
    await camera.cameraTakePicture(param, 'front')
    // JSON.stringify leaves out an undefined `param`, so that case also covers data without the
    // field.
    await camera.takePicture123(JSON.stringify({ param, tag: 'front' }))
    expect([calls, visitor]).toEqual([[call, call], after])
    // Two pictures were taken, but only takePicture123 uses the preview and has to stop it.
    expect(phone.preview.stop).toHaveBeenCalledOnce()

    // A cancelled picture must not reach a receiver, so the list keeps its two earlier calls.
    phone.camera.takePicture.mockRejectedValue('No Image Selected')
    await camera.cameraTakePicture(param)
    expect(calls).toHaveLength(2)
  },
)

test.each([
  ['AUTO', [['AUTO']]],
  ['TORCH', []],
])('one second after the preview starts, the stored flash mode %s is set if it is valid', (stored, modes) => {
  // The timers must be faked before the preview starts, because that is when the delay of 1000 ms
  // is set.
  vi.useFakeTimers()
  localStorage.setItem('flash', stored)
  const { camera, phone, calls } = openCamera()
  camera.startCameraAbove()
  expect(phone.preview.setFlashMode).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  // The page is told to refresh its flash display even if the stored mode is invalid and the
  // camera gets none.
  expect([phone.preview.setFlashMode.mock.calls, calls]).toEqual([modes, [['flash']]])
})

test('notifications reach the screen, errors are logged, and the back button only stops the preview', async () => {
  expectLogged(/error in displaying particular view in app/)
  const phone = fakePhone()
  const openNotification = vi.fn()
  vi.spyOn(console, 'debug').mockReturnValue()
  await startPhoneFeatures({ openNotification })

  const notification = { payload: { body: 'Hello' } }
  await phone.receivePush(notification)
  // From here on opening fails, so only the second notification causes the one logged error.
  openNotification.mockRejectedValue(new Error('Gone'))
  await phone.openPush({ notification, action: { type: 0 } })
  expect(openNotification.mock.calls).toEqual([[{ notification }, 'AUDIO'], [{ notification }]])
  expect(console.error).toHaveBeenCalledOnce()

  await phone.emit('backbutton')
  await phone.emit('backbutton')
  expect([phone.preview.stop.mock.calls.length, phone.exitApp.mock.calls.length]).toEqual([2, 0])
})
