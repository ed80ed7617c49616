import { request } from '@/common/http/request'
import type { ApiReply } from '@/common/http/reply'
import { getRowsIfList } from '@/common/screen/Loaded'
import { CONTEXT } from '../api/context'
import { IotService, type LogConfig } from '../api/IotService'
import type { PPMForm } from '../records/form'
import { parseStoredList } from '../records/node'
import { bookAddress, meterBookOf, type Entry } from './logBook'

export const NO_ADDRESS: ApiReply<never> = { status: 'error' }

/** The latest entries of a book for an object. `unit` is where a meter's are filed. */
export async function requestEntries(
  form: PPMForm,
  { _ID }: { _ID: number },
  unit: string | number,
): Promise<ApiReply> {
  const meter = meterBookOf(form)
  if (!meter) return IotService.getLogs({ device: _ID, conf: form.data as unknown as LogConfig, data: { limit: 10 } })
  const address = bookAddress(meter.api?.get, unit)
  return address ? request('GET', address, { query: CONTEXT.session() }) : NO_ADDRESS
}

/** Newest first. */
export function entriesIn(form: PPMForm, reply: ApiReply): Entry[] | undefined {
  if (meterBookOf(form)) return getRowsIfList<Entry>(reply)
  return parseStoredList((reply.data as Record<string, Entry[]> | undefined)?.[String(form.data?.type)])
}
