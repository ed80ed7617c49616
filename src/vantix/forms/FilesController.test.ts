import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { answerDialog, demo, told } from '@/common/testing/harness'
import { onSite } from '../api/testing/onSite'
import { FilesController } from './FilesController'

const UPLOAD = 'POST document/v1/society/12/publicupload'
const file = new File(['x'], 'Name plate v1.2.png')

function open(files: string[]) {
  onSite('admin')
  const changes: unknown[] = []
  return { changes, list: new FilesController({ files, folder: 'asset', most: 5 }, (now) => changes.push(now)) }
}

test('the last file that fits is uploaded and appended', async () => {
  const { list, changes } = open([...'abcd'])
  await list.uploadImage(file)
  expect(demo.sent(UPLOAD)[0]!.body).toMatchObject({
    type: 'asset',
    name: expect.stringMatching(/^\d+-Name_plate_v1\.2$/),
  })
  expect(changes).toEqual([[...'abcd', expect.stringContaining('/uploads/')]])
})

test.each([
  ['one too many', [...'abcde'], 'Cannot add more than 5 documents', 0],
  ['a refused one', [], 'The store is full.', 1],
])('%s adds nothing, and says why', async (_, files, message, uploads) => {
  const { list, changes } = open(files)
  demo.on(UPLOAD, refusal('The store is full.'))
  await list.uploadImage(file)
  expect([changes, told(), demo.sent(UPLOAD).length]).toEqual([[], [`error: ${message}`], uploads])
})

test.each([
  [['a', 'b', 'a'], {}, [['b', 'a']]],
  [['a'], {}, ['']],
  [['a'], undefined, []],
])('removing "a" from %j, answered with %j, tells %j', async (files, answer, expected) => {
  const { list, changes } = open(files)
  await Promise.all([list.deleteImage('a'), answerDialog(answer)])
  expect(changes).toEqual(expected)
})
