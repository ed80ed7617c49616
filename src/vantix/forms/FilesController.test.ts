import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { answerDialog, demo, getShownMessages } from '@/common/testing/harness'
import { signInOnSite } from '../api/testing/signInOnSite'
import { FilesController } from './FilesController'

const UPLOAD = 'POST document/v1/society/12/publicupload'
const file = new File(['x'], 'Name plate v1.2.png')

function openFileList(files: string[]) {
  signInOnSite('admin')
  const changes: unknown[] = []
  return { changes, list: new FilesController({ files, folder: 'asset', maxFiles: 5 }, (now) => changes.push(now)) }
}

test('uploads and appends a file if one more is allowed', async () => {
  const { list, changes } = openFileList([...'abcd'])
  await list.uploadImage(file)
  expect(demo.getRequests(UPLOAD)[0]!.body).toMatchObject({
    type: 'asset',
    name: expect.stringMatching(/^\d+-Name_plate_v1\.2$/),
  })
  expect(changes).toEqual([[...'abcd', expect.stringContaining('/uploads/')]])
})

test.each([
  ['one too many', [...'abcde'], 'Cannot add more than 5 documents', 0],
  ['a refused one', [], 'The store is full.', 1],
])('%s is not added, and the person is told why', async (_, files, message, uploads) => {
  const { list, changes } = openFileList(files)
  demo.setReply(UPLOAD, refusal('The store is full.'))
  await list.uploadImage(file)
  expect([changes, getShownMessages(), demo.getRequests(UPLOAD).length]).toEqual([[], [`error: ${message}`], uploads])
})

test.each([
  [['a', 'b', 'a'], {}, [['b', 'a']]],
  [['a'], {}, ['']],
  [['a'], undefined, []],
])('after removing "a" from %j and the answer %j, the host receives %j', async (files, answer, expected) => {
  const { list, changes } = openFileList(files)
  await Promise.all([list.deleteImage('a'), answerDialog(answer)])
  expect(changes).toEqual(expected)
})
