import { expect, test, vi } from 'vitest'
import { describePictures, fakePhone } from '@/common/phone/testing/fakePhone'
import { started, waitOneTurn } from '@/common/testing/harness'
import { CameraController } from './CameraController'

async function openCamera() {
  const answers: unknown[] = []
  const video = { videoWidth: 1920, videoHeight: 1080 } as HTMLVideoElement
  const camera = new CameraController(
    () => video,
    (picture) => answers.push(picture),
  )
  return { camera: await started(camera), answers }
}

function browserCameras(labels: string[], allowed: Promise<unknown> = Promise.resolve()) {
  const running = new Set<string>()
  const mediaDevices = {
    enumerateDevices: async () => labels.map((label) => ({ kind: 'videoinput', deviceId: label, label })),
    async getUserMedia({ video }: { video: { deviceId: { exact: string } } }) {
      await allowed
      running.add(video.deviceId.exact)
      return { getTracks: () => [{ stop: () => running.delete(video.deviceId.exact) }] }
    },
  }
  vi.stubGlobal('navigator', { mediaDevices })
  return () => [...running].join()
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
])('a browser with the cameras %j runs one at a time, in the order %j', async (labels, order) => {
  const running = browserCameras(labels)
  const { camera } = await openCamera()
  for (const expected of order) {
    expect(running()).toBe(expected)
    await camera.switchCamera()
  }
})

test("a browser's photo keeps its proportions, and a double tap takes one", async () => {
  describePictures()
  const running = browserCameras(['Back'])
  const { camera, answers } = await openCamera()
  const taps = [camera.takePicture123(), camera.takePicture123()]
  await waitOneTurn()
  expect(answers).toEqual([]) // The second tap must not reach the page.
  await Promise.all(taps)
  expect(answers).toEqual(['640x360 image/jpeg'])
  expect(running()).toBe('')
})

test('a camera that comes up after the dialog has closed is released', async () => {
  let allow = () => {}
  const allowed = new Promise<void>((resolve) => (allow = resolve))
  const running = browserCameras(['Back'], allowed)
  const inBrowser = await openCamera()
  const { preview } = fakePhone()
  preview.start.mockReturnValue(allowed)
  const onPhone = await openCamera()

  inBrowser.camera.end()
  onPhone.camera.end()
  expect(preview.stop).not.toHaveBeenCalled()
  allow()
  await waitOneTurn()
  expect(running()).toBe('')
  expect(preview.stop).toHaveBeenCalledOnce()
})

test("the dialog outlasts a failed picture, and hands on the phone's at 30 %", async () => {
  describePictures()
  vi.stubGlobal('Image', function () {
    return { width: 4000, height: 3000, decode() {} }
  })
  const { preview } = fakePhone()
  const { camera, answers } = await openCamera()

  preview.takePicture.mockRejectedValueOnce('busy')
  await camera.takePicture123()
  expect([camera.problem, answers]).toEqual([expect.stringContaining('could not be taken'), []])

  await camera.takePicture123()
  expect(answers).toEqual(['1200x900 image/jpeg 0.7'])
  expect(preview.stop).toHaveBeenCalledOnce()
})

test('the flash is left alone until a mode is chosen, which the next opening applies for as long as it lasts', async () => {
  vi.useFakeTimers()
  const { setFlashMode } = fakePhone().preview
  const first = await openCamera()
  vi.advanceTimersByTime(3000)
  for (let taps = 0; taps < 5; taps++) first.camera.preview?.nextFlashMode()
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
