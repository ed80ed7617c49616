import { findCurrentVersion } from '@/common/http/currentVersion'

/**
 * Like `findCurrentVersion`, but for a request that returns only this record instead of a list. An empty reply means
 * that the record has been deleted.
 */
export const findCurrentRecord = <Row>(row: Row, request: Promise<unknown>): Promise<Row> =>
  findCurrentVersion(
    row,
    request.then((record) => [record ?? []].flat()),
  )
