import { findCurrentVersion } from '@/common/http/current'

/** Like `current`, from a reply that is the record itself, or nothing where it has gone. */
export const findCurrentRecord = <Row>(row: Row, request: Promise<unknown>): Promise<Row> =>
  findCurrentVersion(
    row,
    request.then((record) => [record ?? []].flat()),
  )
