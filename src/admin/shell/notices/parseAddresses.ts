import { parseListOrSingleValue } from '@/common/format/parseJson'

/** The addresses of a notice's files or videos. The service sends a list, a list as JSON text, or a single address. */
export const parseAddresses = (field: unknown): string[] =>
  parseListOrSingleValue(field).filter((address): address is string => typeof address === 'string' && address !== '')
