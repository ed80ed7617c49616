import { readFileSync } from 'node:fs'
import { LAKEVIEW } from '../accounts/people'

const shipped = (path: string) => readFileSync(`src/public/admin/${path}.html`, 'utf8')

/** One of the five that a society chooses from when it sets up its billing. */
export const sampleFormat = (number: number) => shipped(`common/demo-bill-formate/bill-formate-${number}`)

/** The sample site has a format file of its own, as a deployment may add one. */
export const ownFormatFile = (path: string) =>
  path === `/admin/static/shared/view/bill/bill-${LAKEVIEW}.html`
    ? shipped('static/shared/view/bill/bill-2')
    : undefined
