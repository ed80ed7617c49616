import { getReplyMessage, parseListReply, type ApiReply } from '@/common/http/reply'
import { errormsg } from '@/common/society/errorCodes'

const getKnownErrorText = (code: string) => (Object.hasOwn(errormsg, code) ? errormsg[code] : undefined)

export const getMeterErrorText = (code: string) => getKnownErrorText(code) ?? code

/** Returns why a request was refused. The reason may be in `message`, `data` or `metadata`, often as a code. */
export function getMeterRefusalReason(reply: ApiReply): string | undefined {
  const message = getReplyMessage(reply)
  const { unit_no, error } = (reply?.data ?? {}) as { unit_no?: string; error?: string }
  if (!message && error) return `${unit_no ?? ''} : ${getMeterErrorText(error)}`
  return (message && getKnownErrorText(message)) || (reply?.metadata?.msg as string | undefined) || message
}

export function addFieldsToRows<Row>(reply: ApiReply<Row[]>, getFields: (index: number) => object): ApiReply<Row[]> {
  const { rows } = parseListReply<Row>(reply)
  return rows.length ? { ...reply, data: rows.map((row, index) => ({ ...row, ...getFields(index) })) } : reply
}
