import type { OpenedNotification } from '@/common/phone/bridge'

const ANSWERS: Record<string, 0 | 1> = { acceptvisit: 1, rejectvisit: 0 }

/** What the pressed button of a visitor's message says, as the gate takes it. Undefined for any other press. */
export function createVisitAnswer({ notification, action }: Partial<OpenedNotification>) {
  const allow = action?.type === 1 ? ANSWERS[action.actionID ?? ''] : undefined
  // The id goes back as it came, be it a number or a text.
  const visitId = notification?.payload?.additionalData?.data?.id as number | undefined
  return allow !== undefined && visitId ? { allow, visitId } : undefined
}
