// Files that a build writes in addition to the pages and the copy of src/public.
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { readMarkup } from './includes.ts'
import { DOCUMENT_FORMATS_FOLDER, TEXT_TABLES_FOLDER } from './paths.ts'
import { readTextTable } from './tables.ts'

type PublishedFile = [address: string, content: () => string]

/** The address of each folder of document formats. Societies copy these files, so their includes are inserted. */
const FORMAT_ADDRESSES = {
  bill: 'admin/static/shared/view/bill',
  payment: 'admin/static/shared/view/payment',
  samples: 'admin/common/demo-bill-formate',
}

const getFormatFiles = () =>
  Object.entries(FORMAT_ADDRESSES).flatMap(([folder, address]) =>
    readdirSync(join(DOCUMENT_FORMATS_FOLDER, folder)).map((file): PublishedFile => [
      `${address}/${file}`,
      () => readMarkup(join(DOCUMENT_FORMATS_FOLDER, folder, file)),
    ]),
  )

/** The setting `LANG_FILE_PATH` names the folder admin/, in which the pages look for these files. */
const getTextTableFiles = () =>
  readdirSync(TEXT_TABLES_FOLDER, { recursive: true, encoding: 'utf8' })
    .map((file) => /^((?:own\/)?\w\w)\.json$/.exec(file.replaceAll('\\', '/'))?.[1])
    .filter((name) => name !== undefined)
    .map((name): PublishedFile => [`admin/common/assets/i18n/${name}.json`, () => JSON.stringify(readTextTable(name))])

export const getPublishedFiles = () => new Map([...getFormatFiles(), ...getTextTableFiles()])
