import { toPhoneNumber } from '@/admin/blocks/contactChecks'
import { editUserObj } from '@/admin/services/UserSrvc'
import { parseJsonList } from '@/common/format/decoded'
import { normalizePhone } from '@/common/format/plainPhone'
import { LANG } from '@/common/language/texts'
import { parseJsonFields } from '@/common/society/jsonFields'
import { isFlagSet, type Flag } from '@/common/society/records'
import type { Answers, Fields } from '@/common/ui/inputs/fields'

const COMMENT_EVENT = 'COMPLAINT_COMMENT'

interface EditableProfile {
  name?: string
  email?: string | null
  phoneNo?: number | string | null
  altPhoneNo?: number | string | null
  homeAway?: Flag
  /** Stays a text where its JSON could not be decoded. */
  notifySettings?: { subscriptions?: unknown } | string | null
}

export function toEditableProfile(record: object): EditableProfile {
  const profile = parseJsonFields<EditableProfile>(editUserObj(record), ['notifySettings'])
  return { ...profile, homeAway: isFlagSet(profile.homeAway) }
}

/** Undefined where the settings are there but hold nothing that can be changed; they go back as they came. */
function getSubscriptions({ notifySettings = {} }: EditableProfile): unknown[] | undefined {
  if (!notifySettings || typeof notifySettings === 'string') return undefined
  return parseJsonList(notifySettings.subscriptions)
}

export const createProfileFields = (profile: EditableProfile, hasResidentRole: boolean) =>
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
      isVisible: () => getSubscriptions(profile),
    },
  }) satisfies Fields

export type ProfileEdits = Partial<Answers<ReturnType<typeof createProfileFields>>>

/** The record with what was changed in the form; all else goes back untouched. */
export function createProfileBody(
  profile: EditableProfile,
  { complaint_notification, ...edits }: ProfileEdits,
): object {
  const body: EditableProfile = { ...profile, ...edits }
  for (const field of ['phoneNo', 'altPhoneNo'] as const) {
    const typedNumber = edits[field]
    if (typedNumber !== undefined) body[field] = toPhoneNumber(normalizePhone(typedNumber)) || null
  }
  return updateSubscription(body, complaint_notification)
}

function updateSubscription(profile: EditableProfile, isOn: boolean | undefined): EditableProfile {
  const currentEvents = getSubscriptions(profile)
  if (!currentEvents) return profile
  const remainingEvents = isOn === false ? currentEvents.filter((event) => event !== COMMENT_EVENT) : currentEvents
  const subscriptions =
    isOn && !currentEvents.includes(COMMENT_EVENT) ? [...currentEvents, COMMENT_EVENT] : remainingEvents
  return { ...profile, notifySettings: { ...(profile.notifySettings as object), subscriptions } }
}
