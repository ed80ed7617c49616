import { listOrOne } from '@/common/format/decoded'

/** A notice's files or videos, which come as a list, as its JSON text or as one address. */
export const addressesIn = (field: unknown): string[] =>
  listOrOne(field).filter((address): address is string => typeof address === 'string' && address !== '')
