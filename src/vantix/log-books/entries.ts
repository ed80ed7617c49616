import { request } from '@/common/http/request'
import type { ApiReply } from '@/common/http/reply'
import { getRowsIfList } from '@/common/screen/LoadedRecord'
import { SITE_AND_USER_FIELDS } from '../api/context'
import { IotService, type LogConfig } from '../api/IotService'
import type { PPMForm } from '../records/form'
import { parseStoredList } from '../records/node'
import { getMeterServiceAddress, getMeterServiceOptions, type LogEntry } from './logBook'

export const MISSING_ADDRESS_REPLY: ApiReply<never> = { status: 'error' }

/**
 * Requests the latest entries of a log book for an object, such as an asset. Only the log books of meters use `unit`:
 * it is the flat number or, if there is no flat, the object's `_ID`.
 */
export async function requestLogEntries(
  form: PPMForm,
  { _ID }: { _ID: number },
  unit: string | number,
): Promise<ApiReply> {
  const meterServiceOptions = getMeterServiceOptions(form)
  if (!meterServiceOptions)
    return IotService.getLogs({ device: _ID, conf: form.data as unknown as LogConfig, data: { limit: 10 } })
  const address = getMeterServiceAddress(meterServiceOptions.api?.get, unit)
  return address ? request('GET', address, { query: SITE_AND_USER_FIELDS.session() }) : MISSING_ADDRESS_REPLY
}

/** The services send the newest entry first. */
export function parseLogEntries(form: PPMForm, reply: ApiReply): LogEntry[] | undefined {
  if (getMeterServiceOptions(form)) return getRowsIfList<LogEntry>(reply)
  return parseStoredList((reply.data as Record<string, LogEntry[]> | undefined)?.[String(form.data?.type)])
}
