import type { OpenedNotification } from '@/common/phone/bridge'

const ANSWERS_BY_BUTTON: Record<string, 0 | 1> = { acceptvisit: 1, rejectvisit: 0 }

/** The answer to a visitor, if the person pressed "accept" or "reject" in the push message. Otherwise undefined. */
export function getVisitAnswer({ notification, action }: Partial<OpenedNotification>) {
  const isButtonPressed = action?.type === 1
  const allow = isButtonPressed ? ANSWERS_BY_BUTTON[action.actionID ?? ''] : undefined
  // The id may also be a text. It is sent back unchanged.
  const visitId = notification?.payload?.additionalData?.data?.id as number | undefined
  return allow !== undefined && visitId ? { allow, visitId } : undefined
}
