import { expect, test, vi } from 'vitest'
import { drawPicturesAsText, fakePhone } from '@/common/phone/testing/fakePhone'
import { startController, waitOneTurn } from '@/common/testing/harness'
import { CameraController } from './CameraController'

async function openCamera() {
  const answers: unknown[] = []
  const video = { videoWidth: 1920, videoHeight: 1080 } as HTMLVideoElement
  const camera = new CameraController(
    () => video,
    (picture) => answers.push(picture),
  )
  return { camera: await startController(camera), answers }
}

function mockBrowserCameras(labels: string[], permission: Promise<unknown> = Promise.resolve()) {
  const runningCameras = new Set<string>()
  const mediaDevices = {
    enumerateDevices: async () => labels.map((label) => ({ kind: 'videoinput', deviceId: label, label })),
    async getUserMedia({ video }: { video: { deviceId: { exact: string } } }) {
      await permission
      runningCameras.add(video.deviceId.exact)
      return { getTracks: () => [{ stop: () => runningCameras.delete(video.deviceId.exact) }] }
    },
  }
  vi.stubGlobal('navigator', { mediaDevices })
  return () => [...runningCameras].join()
}

test.each([
  [
    ['Front', 'BACK', 'USB'],
    ['BACK', 'USB', 'Front'],
  ],
  [
    ['Built in', 'USB'],
    ['USB', 'Built in', 'USB'],
  ],
])('a browser with the cameras %j runs only one of them at a time, in the order %j', async (labels, order) => {
  const getRunningCamera = mockBrowserCameras(labels)
  const { camera } = await openCamera()
  for (const expected of order) {
    expect(getRunningCamera()).toBe(expected)
    await camera.switchCamera()
  }
})

test('a photo from a browser keeps its proportions, and a double tap takes only one', async () => {
  drawPicturesAsText()
  const getRunningCamera = mockBrowserCameras(['Back'])
  const { camera, answers } = await openCamera()
  const taps = [camera.takePicture123(), camera.takePicture123()]
  await waitOneTurn()
  expect(answers).toEqual([]) // The second tap must not reach the page.
  await Promise.all(taps)
  expect(answers).toEqual(['640x360 image/jpeg'])
  expect(getRunningCamera()).toBe('')
})

test('a camera that starts after the dialog has closed is stopped', async () => {
  let grantPermission = () => {}
  const permission = new Promise<void>((resolve) => (grantPermission = resolve))
  const getRunningCamera = mockBrowserCameras(['Back'], permission)
  const inBrowser = await openCamera()
  const { preview } = fakePhone()
  preview.start.mockReturnValue(permission)
  const onPhone = await openCamera()

  inBrowser.camera.end()
  onPhone.camera.end()
  expect(preview.stop).not.toHaveBeenCalled()
  grantPermission()
  await waitOneTurn()
  expect(getRunningCamera()).toBe('')
  expect(preview.stop).toHaveBeenCalledOnce()
})

test("the dialog stays open after a failure, and returns the phone's picture at 30 % of its size", async () => {
  drawPicturesAsText()
  vi.stubGlobal('Image', function () {
    return { width: 4000, height: 3000, decode() {} }
  })
  const { preview } = fakePhone()
  const { camera, answers } = await openCamera()

  preview.takePicture.mockRejectedValueOnce('busy')
  await camera.takePicture123()
  expect([camera.errorText, answers]).toEqual([expect.stringContaining('could not be taken'), []])

  await camera.takePicture123()
  expect(answers).toEqual(['1200x900 image/jpeg 0.7'])
  expect(preview.stop).toHaveBeenCalledOnce()
})

test('the flash mode is only set after the person has chosen one, and is set again when the camera opens the next time', async () => {
  vi.useFakeTimers()
  const { setFlashMode } = fakePhone().preview
  const first = await openCamera()
  vi.advanceTimersByTime(3000)
  for (let taps = 0; taps < 5; taps++) first.camera.previewCamera?.switchFlashMode()
  first.camera.stopCamera()
  expect(setFlashMode.mock.calls.flat()).toEqual(['AUTO', 'ON', 'OFF', 'AUTO', 'ON'])
  expect([localStorage.getItem('flash'), first.answers]).toEqual(['ON', [undefined]])

  setFlashMode.mockClear()
  const second = await openCamera()
  vi.advanceTimersByTime(1000)
  second.camera.end()
  vi.advanceTimersByTime(5000)
  expect(setFlashMode.mock.calls.flat()).toEqual(['ON'])
})
