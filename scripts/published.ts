// The files of the package that are neither built from a page nor copied from src/public.
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { readMarkup } from './includes.ts'
import { FORMATS, TABLES } from './paths.ts'
import { readTable } from './tables.ts'

type Published = [address: string, content: () => string]

/** Where each folder of formats is served. Societies copy these files, so each goes out with its pieces in it. */
const FORMAT_ADDRESSES = {
  bill: 'admin/static/shared/view/bill',
  payment: 'admin/static/shared/view/payment',
  samples: 'admin/common/demo-bill-formate',
}

const formats = () =>
  Object.entries(FORMAT_ADDRESSES).flatMap(([folder, address]) =>
    readdirSync(join(FORMATS, folder)).map((file): Published => [
      `${address}/${file}`,
      () => readMarkup(join(FORMATS, folder, file)),
    ]),
  )

/** `LANG_FILE_PATH` names their folder admin/. */
const tables = () =>
  readdirSync(TABLES, { recursive: true, encoding: 'utf8' })
    .map((file) => /^((?:own\/)?\w\w)\.json$/.exec(file.replaceAll('\\', '/'))?.[1])
    .filter((name) => name !== undefined)
    .map((name): Published => [`admin/common/assets/i18n/${name}.json`, () => JSON.stringify(readTable(name))])

export const publishedFiles = () => new Map([...formats(), ...tables()])
