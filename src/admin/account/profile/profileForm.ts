import { toPhoneNumber } from '@/admin/blocks/contactChecks'
import { editUserObj } from '@/admin/services/UserSrvc'
import { parseJsonList } from '@/common/format/decoded'
import { normalizePhone } from '@/common/format/plainPhone'
import { LANG } from '@/common/language/texts'
import { parseJsonFields } from '@/common/society/jsonFields'
import { isFlagSet, type Flag } from '@/common/society/records'
import type { Answers, Fields } from '@/common/ui/inputs/fields'

const COMMENTS = 'COMPLAINT_COMMENT'

interface EditedProfile {
  name?: string
  email?: string | null
  phoneNo?: number | string | null
  altPhoneNo?: number | string | null
  homeAway?: Flag
  /** Stays a text where its JSON could not be decoded. */
  notifySettings?: { subscriptions?: unknown } | string | null
}

export function editedProfile(record: object): EditedProfile {
  const profile = parseJsonFields<EditedProfile>(editUserObj(record), ['notifySettings'])
  return { ...profile, homeAway: isFlagSet(profile.homeAway) }
}

/** Undefined where the settings are there but hold nothing that can be changed; they go back as they came. */
function subscriptionsOf({ notifySettings = {} }: EditedProfile): unknown[] | undefined {
  if (!notifySettings || typeof notifySettings === 'string') return undefined
  return parseJsonList(notifySettings.subscriptions)
}

export const profileFields = (profile: EditedProfile, livesHere: boolean) =>
  ({
    name: { type: 'text', label: LANG.NAME, initialValue: profile.name ?? '', required: true },
    email: { type: 'email', label: LANG.EMAIL, initialValue: profile.email ?? '' },
    phoneNo: { type: 'phone', label: LANG.MOBILE_NO, initialValue: String(profile.phoneNo ?? '') },
    altPhoneNo: { type: 'phone', label: LANG.ALTERNATE_MOBILE, initialValue: String(profile.altPhoneNo ?? '') },
    homeAway: {
      type: 'checkbox',
      label: LANG.AWAY_FROM_HOME,
      initialValue: isFlagSet(profile.homeAway),
      isVisible: () => livesHere,
    },
    complaint_notification: {
      type: 'checkbox',
      label: LANG.NOTIFY_ME_OF_COMMENTS,
      initialValue: subscriptionsOf(profile)?.includes(COMMENTS),
      isVisible: () => subscriptionsOf(profile),
    },
  }) satisfies Fields

export type ProfileEdits = Partial<Answers<ReturnType<typeof profileFields>>>

/** The record with what was changed in the form; all else goes back untouched. */
export function profileBody(profile: EditedProfile, { complaint_notification, ...edits }: ProfileEdits): object {
  const body: EditedProfile = { ...profile, ...edits }
  for (const field of ['phoneNo', 'altPhoneNo'] as const) {
    const typed = edits[field]
    if (typed !== undefined) body[field] = toPhoneNumber(normalizePhone(typed)) || null
  }
  return updateSubscription(body, complaint_notification)
}

function updateSubscription(profile: EditedProfile, isOn: boolean | undefined): EditedProfile {
  const held = subscriptionsOf(profile)
  if (!held) return profile
  const kept = isOn === false ? held.filter((event) => event !== COMMENTS) : held
  const subscriptions = isOn && !held.includes(COMMENTS) ? [...held, COMMENTS] : kept
  return { ...profile, notifySettings: { ...(profile.notifySettings as object), subscriptions } }
}
