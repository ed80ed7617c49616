/*
 * Describes the inputs of the notice form as data. The content fields are built for a given list
 * of categories, while the audience fields are the same for every notice. Choices and visibility
 * that depend on the form are functions of its current values.
 */
import { LANG } from '@/common/language/texts'
import type { FieldsOf } from '@/common/ui/inputs/fields'
import { getCategoryChoiceLabel } from './categories'
import { canChooseRecipients, type NoticeForm } from './noticeForm'
import { facilityCategories } from './StaffCategoriesController'

export const createContentFields = (categories: readonly string[], isInformation: boolean): FieldsOf<NoticeForm> => ({
  subject: {
    type: 'text',
    label: LANG.TITLE,
    wide: true,
    required: isInformation
      ? LANG.PLEASE_GIVEN_TITLE_FOR_THE_GUIDELINES
      : LANG.PLEASE_GIVE_TITLE_FOR_THE_NOTICE_INFORMATON,
  },
  category: {
    type: 'choice',
    label: LANG.CATEGORY,
    required: LANG.PLEASE_SELECT_CATEGORY,
    choices: categories.map((value) => ({ value, label: getCategoryChoiceLabel(value) })),
  },
  group: {
    type: 'choice',
    label: LANG.GROUP,
    // A function, because the categories are loaded later and can grow. The name is also the
    // value, so a notice refers to its group by name and not by an id.
    choices: () => facilityCategories.rows.map(({ name }) => ({ value: name, label: name })),
    isVisible: ({ category }) => isInformation && category === 'MEMBER',
  },
  lines: {
    type: 'lines',
    label: LANG.INFORMATION,
    hint: LANG.ONE_POINT_A_LINE,
    rows: 6,
    required: LANG.PLEASE_ENTER_THE_INFORMATION,
    isVisible: () => isInformation,
  },
})

/**
 * `toNoticeForm` turns a stored notice with no role or with several roles into 'both', so the
 * first choice covers those cases too.
 */
const ROLE_CHOICES = [
  { value: 'both', label: LANG.OWNERS_AND_TENANTS },
  { value: 'owner', label: LANG.OWNERS },
  { value: 'tenant', label: LANG.TENANTS },
]

export const AUDIENCE_FIELDS: FieldsOf<NoticeForm> = {
  active: { type: 'checkbox', label: LANG.SEEN_BY_RESIDENTS },
  is_public: { type: 'checkbox', label: LANG.PUBLIC },
  publish: { type: 'checkbox', label: LANG.PUBLISH },
  send_to: {
    type: 'choice',
    label: LANG.PUBLISH_TO,
    initialValue: 'both',
    // A stored notice may have another role, which is then added as a choice.
    choices: ({ send_to }) =>
      ROLE_CHOICES.some(({ value }) => value === send_to)
        ? ROLE_CHOICES
        : [...ROLE_CHOICES, { value: send_to, label: send_to }],
    // While `publish` is off, `createNoticeBody` also leaves the role out, whatever is still
    // selected here.
    isVisible: ({ publish }) => publish,
  },
  by: {
    type: 'choice',
    label: LANG.SEND_TO,
    initialValue: 'ALL',
    choices: [
      { value: 'ALL', label: LANG.ALL },
      { value: 'CHOSEN', label: LANG.CHOSEN_RECIPIENTS },
    ],
    isVisible: canChooseRecipients,
  },
}
