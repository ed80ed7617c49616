// Loads the HTML files with which bills and receipts are printed. This also works without a session.
import { parseJsonObject } from '@/common/format/parseJson'
import { encodedPath } from '@/common/http/address'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { hasNoError } from '@/common/http/reply'
import { request } from '@/common/http/request'

export function findMarkupInReply(reply: unknown): string | undefined {
  const record = parseJsonObject<{ data?: unknown; body?: unknown; template?: unknown }>(reply)
  if (!record) return typeof reply === 'string' && reply.includes('<') ? reply : undefined
  const candidates = Array.isArray(record) ? record : [record.body, record.template, record.data]
  return hasNoError(record) ? candidates.map(findMarkupInReply).find(Boolean) : undefined
}

type FileNames = [...(string | undefined)[], string]

/** Loads the first of these files that exists on the server. The names have no ".html". The last file must exist. */
export async function loadFirstExistingFormat(folder: 'bill' | 'payment', ...names: FileNames): Promise<string> {
  const loadFile = (name: string) =>
    request<unknown>('GET', encodedPath`static/shared/view/${folder}/${name}.html`, { replyFormat: 'text' })
  for (const name of names.slice(0, -1)) {
    const markup = name && findMarkupInReply(await ignoreFailure(loadFile(name)))
    if (markup) return markup
  }
  return String(await loadFile(names.at(-1)!))
}

export const loadBillFormat = (...names: FileNames) => loadFirstExistingFormat('bill', ...names)
