import { readMarkup } from '../../scripts/includes.ts'
import { LAKEVIEW } from '../accounts/people'

const shipped = (path: string) => readMarkup(`src/admin/documents/formats/${path}.html`)

/** One of the five that a society chooses from when it sets up its billing. */
export const sampleFormat = (number: number) => shipped(`samples/bill-formate-${number}`)

/** The sample site has a format file of its own, as a deployment may add one. */
export const ownFormatFile = (path: string) =>
  path === `/admin/static/shared/view/bill/bill-${LAKEVIEW}.html` ? shipped('bill/bill-2') : undefined
