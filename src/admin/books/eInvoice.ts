import { parseJsonList } from '@/common/format/decoded'
import { isSuccess, getReplyMessage, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { Display } from '@/common/screen/Display'
import { isFlagSet } from '@/common/society/records'
import { findPlan } from './usablePlans'

interface Problem {
  error_source?: string
  error_message?: string
}

/** The entries whose reference number was generated, those that failed, and those that still wait. */
export interface IrnOutcome {
  s?: Record<string, { sequence: string | number }>
  e?: Record<string, Problem & { ErrorDetails?: Problem[] }>
  w?: unknown[]
}

export const hasEInvoices = (plan?: number | null) =>
  isFlagSet(findPlan(plan ?? undefined)?.custom_bill_config?.irn_config?.enable)

function failureLine({ error_source, error_message, ErrorDetails }: NonNullable<IrnOutcome['e']>[string]): string {
  const details = parseJsonList(ErrorDetails).flatMap((detail) => [detail.error_source, detail.error_message])
  return `${error_source ?? ''} : ${[error_message, ...details].filter(Boolean).join(' - ')}`
}

export function createIrnDisplay(reply: ApiReply<IrnOutcome>): Display {
  const made = Object.values(reply.data?.s ?? {}).map(({ sequence }) => sequence)
  const failed = Object.values(reply.data?.e ?? {})
    .filter(Boolean)
    .map(failureLine)
  const waiting = parseJsonList(reply.data?.w).length
  const generated = made.length ? `${made.length} ${LANG.IRN_GENERATED.trim()} ${made.join(' ')}` : undefined
  const good = generated ?? (isSuccess(reply) ? getReplyMessage(reply) : undefined)
  const bad = {
    error: isSuccess(reply) ? undefined : (getReplyMessage(reply) ?? LANG.NOT_ACCEPTED),
    multiError: failed.length ? [`${failed.length} ${LANG.IRN_NOT_GENERATED}`, ...failed] : undefined,
    warning: waiting ? `${waiting} ${LANG.BILLS_IRN_GENERATION_IS_IN_PROGRESS}` : undefined,
  }
  // `multiSuccess`, because a `success` makes toasts of it all, and the errors would go unread.
  return Object.values(bad).some(Boolean) ? { multiSuccess: good ? [good] : [], ...bad } : { success: good }
}
