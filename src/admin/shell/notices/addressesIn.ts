import { parseListOrSingle } from '@/common/format/decoded'

/** A notice's files or videos, which come as a list, as its JSON text or as one address. */
export const parseAddresses = (field: unknown): string[] =>
  parseListOrSingle(field).filter((address): address is string => typeof address === 'string' && address !== '')
