/*
 * Checks how profile edits become the body of a save, first through the form functions alone and
 * then through the screen with its dialogs and the demo site. The tables cover notification
 * settings, phone formats, validation and the choice of password path.
 */
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, getShownMessages } from '@/common/testing/harness'
import { ProfileController } from './ProfileController'
import { toProfileForm, createProfileBody } from './profileForm'

const COMMENT = 'COMPLAINT_COMMENT'

// Switching off removes all copies of the event and keeps other keys such as `x`. An object with
// numbered keys becomes a list, and missing settings become an empty one. Null and broken JSON
// come back as they were, even with the checkbox set.
test.each([
  [`{"subscriptions":["${COMMENT}","A","${COMMENT}"],"x":1}`, false, { subscriptions: ['A'], x: 1 }],
  ['{"subscriptions":["A"]}', true, { subscriptions: ['A', COMMENT] }],
  [`{"subscriptions":["${COMMENT}"]}`, undefined, { subscriptions: [COMMENT] }],
  ['{"subscriptions":{"1":"A","2":"B"}}', undefined, { subscriptions: ['A', 'B'] }],
  [undefined, undefined, { subscriptions: [] }],
  [null, true, null],
  ['{broken', true, '{broken'],
])(
  'the settings %s are saved with the checkbox set to %s',
  (notify_settings, complaint_notification, notifySettings) => {
    const profile = toProfileForm({ phone_no: '9800000004', home_away: '0', notify_settings })
    expect(createProfileBody(profile, { complaint_notification })).toEqual({
      phoneNo: 9800000004,
      homeAway: false,
      notifySettings,
    })
  },
)

// Indian mobile numbers are sent as numbers. The landline number stays text, because a number
// would lose its leading zero, and so does the foreign one with its plus sign. Input without
// digits clears the field with null.
test.each([
  ['+91 98000-00001', 9800000001],
  ['098000 00001', 9800000001],
  ['080 2345 678', '0802345678'],
  ['+44 20 7946 0000', '+442079460000'],
  ['-', null],
])('the mobile number %s is sent as %s', (phoneNo, sent) => {
  expect(createProfileBody(toProfileForm({ phone_no: '9800000004' }), { phoneNo })).toMatchObject({ phoneNo: sent })
})

// Undefined means that the form must refuse the number and send no update. Both refused numbers
// have nine digits, not counting the country code.
test.each([
  ['98000 0000', undefined],
  ['+91 98000 0000', undefined],
  ['+91 98000 00077', 9800000077],
  ['+44 20 7946 0000', '+442079460000'],
])("the person's own mobile number %s is saved as %s", async (phoneNo, saved) => {
  const screen = await openScreen(ProfileController, { as: 'resident' })
  // This isn't awaited, because `editUser` itself awaits the prompt that the next line answers.
  void screen.editUser()
  await answerDialog({ phoneNo, altPhoneNo: '020 2345' })
  expect(demo.getBodies('PUT main/updateUser')).toMatchObject(saved ? [{ phoneNo: saved, altPhoneNo: '0202345' }] : [])
  expect(getShownMessages()).toEqual([
    saved ? 'success: Record Updated Successfully !!' : 'warning: Please enter valid mobile number',
  ])
})

test.each([
  ['resident', 'changePassword'],
  ['tenant', 'changetenantpassword'],
] as const)('a %s changes the password with %s, but only if both new passwords are the same', async (as, path) => {
  const screen = await openScreen(ProfileController, { as })
  void screen.changePassword()
  await answerDialog({ old_password: 'demo', new_password: 'a', cpassword: 'b' })
  expect(getShownMessages()).toEqual(['warning: Password Mismatch, both password should be same !'])
  // This answers the same dialog again, which shows that a mismatch leaves it open. The single
  // request below proves that the first answer sent nothing.
  await answerDialog({ old_password: 'demo', new_password: 'a', cpassword: 'a' })
  expect(demo.getRequests(`POST main/v1/${path}`)).toHaveLength(1)
})
