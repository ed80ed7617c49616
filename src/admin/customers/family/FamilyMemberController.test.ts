import { refusal, success } from '@demo/core/route'
import { times } from '@demo/core/sampleHelpers'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { FamilyMemberController } from './FamilyMemberController'

const UMA = { name: 'Uma Desai', email: 'uma@demo.example', relation: 'Daughter' }
const PHOTO = 'data:image/jpeg;base64,AAAA'

test('staff can add a member with a photo to the chosen resident, and edit this member', async () => {
  const screen = await openScreen(FamilyMemberController)
  await screen.edit()
  expect(getShownMessages()).toEqual(['warning: Please Select Resident!'])
  await screen.searchItems(6)
  void screen.edit()
  Object.assign(screen.memberForm.newUser, UMA)
  screen.memberForm.imageMember = PHOTO
  await screen.addMember()
  const added = (await waitUntilSettled(screen)).members.value!.at(-1)!
  const image_src = expect.stringContaining('photo.jpg')
  expect(added).toMatchObject({ ...UMA, resident_id: 6, role_id: 5, is_staff: false, created_by: 1, image_src })

  void screen.edit(added)
  screen.memberForm.newUser.relation = 'Sibling'
  await screen.addMember()
  const [update] = demo.getRequests('PUT main/updatefamilymember')
  expect(update!.body).toEqual({ ...UMA, id: added.id, relation: 'Sibling', created_by: 1, updated_by: 1, image_src })
})

test.each([
  ['no phone number and no e-mail', { email: '' }, 0, 'Either Mobile No or Email'],
  ['six existing members', {}, 6, 'only add upto 6'],
  ['a refused photo', {}, 5, 'The photo is too dark.'],
])('a member is not added with %s', async (_, enteredFields, count, message) => {
  demo.setReply('GET main/:society/:resident/members', success(times(count, (id) => ({ id }))))
  demo.setReply('POST main/uploadImage/:society', refusal('The photo is too dark.'))
  const screen = await openScreen(FamilyMemberController, { as: 'resident' })
  Object.assign(screen.memberForm, { newUser: { ...UMA, ...enteredFields }, imageMember: PHOTO })
  expect(await screen.addMember()).toBe(false)
  expect(getShownMessages()).toEqual([expect.stringContaining(message)])
  expect(demo.getRequests('POST main/addFamilyMember')).toEqual([])
})
