import { expect, test } from 'vitest'
import { answerDialog, demo } from '@/common/testing/harness'
import { openScreen } from '@/admin/testing/openScreen'
import { isUserNotified } from './staffMember'
import { UserStaffController } from './UserStaffController'

const findLastRequest = (name: string) => demo.requests.findLast(({ path }) => path.endsWith(`/${name}`))!
const openStaffScreen = () => openScreen(UserStaffController, { as: 'resident' })

test("associated staff appear in the household's list, without notifications for the resident", async () => {
  const household = await openStaffScreen()
  await household.searchStaff('Rekha J')
  void household.associateStaff(household.staffs.value![0]!)
  await answerDialog({})
  expect(findLastRequest('assignStaff').body).toEqual({
    user: { flat_no: 'A-101', id: '4', name: 'Anita Desai' },
    staff_id: 3,
  })
  expect(household.result.value!.map((staff) => isUserNotified(staff, 4))).toEqual([true, false, false])
})

test('an anonymous rating stays anonymous after a change, and the form of another staff member starts empty', async () => {
  const { ratings } = await openStaffScreen()
  await ratings.getMaidRating({ id: 1 })
  ratings.form = { rating: 3, remarks: 'Fine', anonymous: true }
  await ratings.addOrUpdateRating()
  ratings.form.rating = 4
  await ratings.addOrUpdateRating()
  expect(findLastRequest('addOrUpdateRating').body).toEqual({
    staff_id: 1,
    rating: 4,
    remarks: 'Fine',
    anonymousName: 'Anonymous',
  })
  await ratings.getMaidRating({ id: 2 })
  expect(ratings.form).toEqual({ rating: 0, remarks: '', anonymous: false })
})
