import { expect, test, vi } from 'vitest'
import { fakePhone, PHONE_PICTURE } from '@/common/phone/testing/fakePhone'
import { getShownMessages } from '@/common/testing/harness'
import { getFileError } from './fileRules'
import { takePhotoWithCameraApp, compressPhoto } from './photos'
import { isFileImage, getPictureAddress } from './storedFiles'

test.each([
  ['application/pdf', 10, 'Please select the valid image file'],
  ['image/png', 4_000_001, 'Image size must be less than 4MB'],
  // Not too large, so it is read, and turns out to be no picture.
  ['image/png', 4_000_000, 'Please select the valid image file'],
])('a chosen %s of %i bytes is refused: %s', async (type, size, refusal) => {
  vi.spyOn(HTMLImageElement.prototype, 'decode').mockRejectedValue(new Error('broken'))
  expect(await compressPhoto(new File([new Uint8Array(size)], 'leak.png', { type }))).toBeUndefined()
  expect(getShownMessages()).toEqual([`error: ${refusal}`])
})

test("a picture from the phone's camera app is returned unchanged, and a failure is shown with its reason", async () => {
  const { camera } = fakePhone()
  expect(await takePhotoWithCameraApp()).toBe(`data:image/jpeg;base64,${PHONE_PICTURE}`)
  camera.takePicture.mockRejectedValue('No Image Selected')
  expect(await takePhotoWithCameraApp()).toBeUndefined()
  expect(getShownMessages()).toEqual(['error: Failed because: No Image Selected'])
})

test.each([
  ['lease.final.PDF', 4_000_000, undefined],
  ['lease.pdf', 4_000_001, 'The file is too large. The maximum size is 4 MB.'],
  ['lease.pdf.exe', 1, 'Please choose a file of one of these types: pdf, png'],
  ['pdf', 1, 'Please choose a file of one of these types: pdf, png'],
])('%s of %i bytes: %s', (name, size, refusal) => {
  expect(getFileError({ name, size }, { extensions: ['pdf', 'png'], maxBytes: 4_000_000 })).toBe(refusal)
})

test('the path of a stored picture becomes a complete address, and pictures are recognised by their extension', () => {
  const paths = ['comments/1.jpg', 'https://store.example/1.jpg', '']
  expect(paths.map(getPictureAddress)).toEqual(['/demo/files/comments/1.jpg', 'https://store.example/1.jpg', undefined])
  expect(['a.jpeg', 'a.PNG', 'a.Jpg', 'a.pdf', 'a.png.zip'].filter(isFileImage)).toEqual(['a.jpeg', 'a.PNG'])
})
