import { LANG } from '../language/texts'
import { getReplyMessage, OutdatedError, UserFacingError, getRowsOrThrow } from './reply'
import { getErrorText } from './reportError'

/**
 * Awaits a read that must succeed before a write is sent. If the read fails, throws a `UserFacingError` with the
 * reason. After any other error, `sendWrite` could warn that the write may have stored data, although it was not sent.
 */
export async function loadOrThrow<T>(read: Promise<T>): Promise<T> {
  try {
    return await read
  } catch (error) {
    throw error instanceof UserFacingError ? error : new UserFacingError(getErrorText(error), { cause: error })
  }
}

type GetKey<Row> = (row: Row) => unknown

function getRecordKey(row: unknown): unknown {
  const { uuid, id } = Object(row)
  return uuid ?? id
}

/** Finds `row` by its key in a newer version of its list. Default key: `uuid` or `id`. */
export function findSameRecord<Row>(
  rows: readonly Row[],
  row: Row,
  getKey: GetKey<Row> = getRecordKey,
): Row | undefined {
  const keyToFind = getKey(row)
  return keyToFind == null ? undefined : rows.find((other) => String(getKey(other)) === String(keyToFind))
}

/**
 * Returns the current version of a row from a newly loaded list. Use it for a request that sends the whole record, so
 * that other people's changes are kept. Call it within the request of `sendWrite`:
 * `async () => DataService.putRequest('tax', { ...(await findCurrentVersion(tax, getTaxes())), ...form })`.
 * If the list can't be loaded or the row has been deleted, nothing is sent and the person sees the reason.
 */
export async function findCurrentVersion<Row>(row: Row, list: Promise<unknown>, getKey?: GetKey<Row>): Promise<Row> {
  return findSameRecord(getRowsOrThrow<Row>(await loadOrThrow(list)), row, getKey) ?? throwRecordGone()
}

/**
 * Like `findCurrentVersion`, for a list in pages. It also searches the previous page and the next three, because the
 * row moves when other rows are added or deleted.
 */
export async function findCurrentVersionNearPage<Row>(
  row: Row,
  page: number,
  loadPage: (page: number) => Promise<unknown>,
  getKey?: GetKey<Row>,
) {
  for (const nearbyPage of [page, page + 1, page - 1, page + 2, page + 3]) {
    const reply = nearbyPage > 0 ? await loadOrThrow(loadPage(nearbyPage)) : []
    const currentRow = findSameRecord(getRowsOrThrow<Row>(reply), row, getKey)
    if (currentRow) return currentRow
  }
  return throwRecordGone()
}

/**
 * Returns the latest version of a row. Throws if one of the named fields has changed since the row was shown. Use it if
 * a confirmation dialog or a button shows these fields, because the person agreed only to the shown values. Call it
 * within the request of `sendWrite`:
 * `await requireUnchanged(row, this.pages.loadCurrentVersion(row), 'card_no')`.
 */
export async function requireUnchanged<Row extends object>(
  shownRow: Row,
  latestLoad: Promise<Row>,
  ...fieldNames: (keyof Row)[]
) {
  const joinFields = (row: Row) => fieldNames.map((name) => String(row[name] ?? '')).join('\n')
  // The shown values must be read before the load has finished, because the load can change `shownRow` itself.
  const shownFields = joinFields(shownRow)
  const latestRow = await latestLoad
  if (joinFields(latestRow) !== shownFields) throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
  return latestRow
}

export function throwRecordGone(reply?: unknown): never {
  throw new OutdatedError(getReplyMessage(reply) ?? LANG.RECORD_HAS_GONE)
}
