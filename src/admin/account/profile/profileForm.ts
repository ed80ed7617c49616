/*
 * Converts an own user record into form fields, and the edits back into the body of a save.
 * `toProfileForm` renames the fields and parses the settings, `createProfileFields` describes the
 * inputs, and `createProfileBody` lays the edits over a profile. The comment checkbox is no field
 * of the record: it stands for one event in the list of subscriptions, so it is read from that
 * list and written back into it.
 */
import { toPhoneNumber } from '@/admin/blocks/contactChecks'
import { editUserObj } from '@/admin/services/UserSrvc'
import { parseJsonList } from '@/common/format/parseJson'
import { normalizePhone } from '@/common/format/normalizePhone'
import { LANG } from '@/common/language/texts'
import { parseJsonFields } from '@/common/society/jsonFields'
import { isFlagSet, type Flag } from '@/common/society/records'
import type { Answers, Fields } from '@/common/ui/inputs/fields'

const COMMENT_EVENT = 'COMPLAINT_COMMENT'

interface ProfileForm {
  name?: string
  email?: string | null
  phoneNo?: number | string | null
  altPhoneNo?: number | string | null
  homeAway?: Flag
  /** The service sends JSON text. `toProfileForm` parses it, but leaves invalid text unchanged. */
  notifySettings?: { subscriptions?: unknown } | string | null
}

export function toProfileForm(record: object): ProfileForm {
  const recordInCamelCase = editUserObj(record)
  const profile = parseJsonFields<ProfileForm>(recordInCamelCase, ['notifySettings'])
  // The flag becomes a boolean here, so that a stored '0' is saved as false.
  return { ...profile, homeAway: isFlagSet(profile.homeAway) }
}

/** Returns undefined if the settings are null or invalid JSON. A save then sends them back unchanged. */
function getSubscriptions({ notifySettings = {} }: ProfileForm): unknown[] | undefined {
  // The default `{}` replaces undefined but not null. A record without settings therefore gets an
  // empty list, while null ends here.
  if (!notifySettings || typeof notifySettings === 'string') return undefined
  return parseJsonList(notifySettings.subscriptions)
}

export const createProfileFields = (profile: ProfileForm, hasResidentRole: boolean) =>
  ({
    name: { type: 'text', label: LANG.NAME, initialValue: profile.name ?? '', required: true },
    email: { type: 'email', label: LANG.EMAIL, initialValue: profile.email ?? '' },
    phoneNo: { type: 'phone', label: LANG.MOBILE_NO, initialValue: String(profile.phoneNo ?? '') },
    altPhoneNo: { type: 'phone', label: LANG.ALTERNATE_MOBILE, initialValue: String(profile.altPhoneNo ?? '') },
    homeAway: {
      type: 'checkbox',
      label: LANG.AWAY_FROM_HOME,
      initialValue: isFlagSet(profile.homeAway),
      isVisible: () => hasResidentRole,
    },
    complaint_notification: {
      type: 'checkbox',
      label: LANG.NOTIFY_ME_OF_COMMENTS,
      initialValue: getSubscriptions(profile)?.includes(COMMENT_EVENT),
      // An empty list is truthy, so the checkbox is shown then too. It is hidden only if the
      // settings are null or unreadable, when a save couldn't store the choice.
      isVisible: () => getSubscriptions(profile),
    },
  }) satisfies Fields

export type ProfileEdits = Partial<Answers<ReturnType<typeof createProfileFields>>>

/**
 * `complaint_notification` is taken out of the edits first, so that it isn't sent as a field of
 * its own.
 */
export function createProfileBody(profile: ProfileForm, { complaint_notification, ...edits }: ProfileEdits): object {
  const body: ProfileForm = { ...profile, ...edits }
  for (const field of ['phoneNo', 'altPhoneNo'] as const) {
    // Undefined means that the number wasn't edited, and the value from the profile stays. An
    // edited number that comes out empty is sent as null.
    const typedNumber = edits[field]
    if (typedNumber !== undefined) body[field] = toPhoneNumber(normalizePhone(typedNumber)) || null
  }
  return updateSubscription(body, complaint_notification)
}

function updateSubscription(profile: ProfileForm, isOn: boolean | undefined): ProfileForm {
  const currentEvents = getSubscriptions(profile)
  if (!currentEvents) return profile
  // Undefined means that the checkbox wasn't touched, so the events stay as they are. With false,
  // ['X', 'A', 'X'] becomes ['A'] if X is the comment event.
  const remainingEvents = isOn === false ? currentEvents.filter((event) => event !== COMMENT_EVENT) : currentEvents
  // The event is added only if it is absent, so switching on twice doesn't store it twice.
  const subscriptions =
    isOn && !currentEvents.includes(COMMENT_EVENT) ? [...currentEvents, COMMENT_EVENT] : remainingEvents
  return { ...profile, notifySettings: { ...(profile.notifySettings as object), subscriptions } }
}
