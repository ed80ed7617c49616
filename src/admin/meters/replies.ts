import { getReplyMessage, parseListReply, type ApiReply } from '@/common/http/reply'
import { errormsg } from '@/common/society/errorCodes'

const getKnownErrorText = (code: string) => (Object.hasOwn(errormsg, code) ? errormsg[code] : undefined)

/** An error code in words; anything else as it came. */
export const getMeterErrorText = (code: string) => getKnownErrorText(code) ?? code

/** Why the meter service refuses. It names a code in `message` or, with the unit, in `data`, or explains in `metadata`. */
export function getMeterRefusalReason(reply: ApiReply): string | undefined {
  const message = getReplyMessage(reply)
  const { unit_no, error } = (reply?.data ?? {}) as { unit_no?: string; error?: string }
  if (!message && error) return `${unit_no ?? ''} : ${getMeterErrorText(error)}`
  return (message && getKnownErrorText(message)) || (reply?.metadata?.msg as string | undefined) || message
}

/** The reply with more fields in each of its rows. */
export function addFieldsToRows<Row>(reply: ApiReply<Row[]>, getFields: (index: number) => object): ApiReply<Row[]> {
  const { rows } = parseListReply<Row>(reply)
  return rows.length ? { ...reply, data: rows.map((row, at) => ({ ...row, ...getFields(at) })) } : reply
}
