import { parseJsonList } from '@/common/format/parseJson'
import { isSuccess, getReplyMessage, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { Display } from '@/common/screen/Display'
import { isFlagSet } from '@/common/society/records'
import { findPlan } from './usablePlans'

interface Problem {
  error_source?: string
  error_message?: string
}

/** The bills or payments whose e-invoice number was generated (`s`), was not generated (`e`) or is pending (`w`). */
export interface IrnOutcome {
  s?: Record<string, { sequence: string | number }>
  e?: Record<string, Problem & { ErrorDetails?: Problem[] }>
  w?: unknown[]
}

export const hasEInvoices = (plan?: number | null) =>
  isFlagSet(findPlan(plan ?? undefined)?.custom_bill_config?.irn_config?.enable)

function formatFailure({ error_source, error_message, ErrorDetails }: NonNullable<IrnOutcome['e']>[string]): string {
  const details = parseJsonList(ErrorDetails).flatMap((detail) => [detail.error_source, detail.error_message])
  return `${error_source ?? ''} : ${[error_message, ...details].filter(Boolean).join(' - ')}`
}

export function createIrnMessages(reply: ApiReply<IrnOutcome>): Display {
  const generatedNumbers = Object.values(reply.data?.s ?? {}).map(({ sequence }) => sequence)
  const failureLines = Object.values(reply.data?.e ?? {})
    .filter(Boolean)
    .map(formatFailure)
  const pendingCount = parseJsonList(reply.data?.w).length
  const generatedText = generatedNumbers.length
    ? `${generatedNumbers.length} ${LANG.IRN_GENERATED.trim()} ${generatedNumbers.join(' ')}`
    : undefined
  const successText = generatedText ?? (isSuccess(reply) ? getReplyMessage(reply) : undefined)
  const problems = {
    error: isSuccess(reply) ? undefined : (getReplyMessage(reply) ?? LANG.NOT_ACCEPTED),
    multiError: failureLines.length ? [`${failureLines.length} ${LANG.IRN_NOT_GENERATED}`, ...failureLines] : undefined,
    warning: pendingCount ? `${pendingCount} ${LANG.BILLS_IRN_GENERATION_IS_IN_PROGRESS}` : undefined,
  }
  // If there are problems, `multiSuccess` shows all messages in a dialog, so that the person has time to read them.
  // With `success`, they would be toasts, which disappear.
  return Object.values(problems).some(Boolean)
    ? { multiSuccess: successText ? [successText] : [], ...problems }
    : { success: successText }
}
