import { findCurrentVersion } from '@/common/http/currentVersion'

/**
 * Returns the current version of a record, like `findCurrentVersion`. But here, the request returns only this record
 * instead of a list. If the reply is empty, the record has been deleted, and an error is thrown.
 */
export const findCurrentRecord = <Row>(row: Row, request: Promise<unknown>): Promise<Row> =>
  findCurrentVersion(
    row,
    request.then((record) => [record ?? []].flat()),
  )
