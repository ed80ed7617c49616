import { findCurrentVersion } from '@/common/http/current'

/** Like `current`, from a reply that is the record itself, or nothing where it has gone. */
export const currentRecord = <Row>(row: Row, reply: Promise<unknown>): Promise<Row> =>
  findCurrentVersion(
    row,
    reply.then((record) => [record ?? []].flat()),
  )
