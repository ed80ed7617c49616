import { importSheet } from '@/admin/blocks/importSheet'
import { toSentence } from '@/common/format/wording'
import { withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { hasNoError, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'

export const IMPORT_KINDS = {
  add: { heading: LANG.IMPORT_UNIT, description: LANG.IMPORT_NEW_UNITS_NOTE, path: 'importUser' },
  update: {
    heading: LANG.UPDATE_UNIT_DETAIL,
    description: LANG.IMPORT_UNIT_CHANGES_NOTE,
    path: 'importUnitDetailUpdate/true',
  },
}

export type ImportKind = keyof typeof IMPORT_KINDS

const formatColumnNames = (keys: object = []) => Object.values(keys).map(toSentence).join(', ')

/** If the sheet has unknown columns, the service imports nothing until the person agrees to leave them out. */
function getColumnWarning({ status, data }: ApiReply): string | undefined {
  if (status !== 'warning') return undefined
  const { invalidColumn, allColumn } = (data ?? {}) as Record<string, object | undefined>
  return [
    `${LANG.THESE_ARE_THE_FOLLOWING_INVALID_COLOUMS_WHICH_WILL_NOT_IMPORT}:-${formatColumnNames(invalidColumn)}.`,
    `${LANG.THE_VALID_COLUMN_ARE}:-${formatColumnNames(allColumn)}.${LANG.CONFIRM_FOR_IMPORT_VALID_DETAILS}`,
  ].join('\n')
}

export function importUnits(kind: ImportKind): Promise<ApiReply | undefined> {
  const { heading, path } = IMPORT_KINDS[kind]
  let sheet: File
  return importSheet({
    heading,
    upload: (file) => DataService.uploadCSVRequest(path, (sheet = file)),
    sendOptions: {
      isAccepted: (reply) => hasNoError(reply) && reply.status !== 'warning',
      confirmedRequest: {
        question: getColumnWarning,
        request: () => DataService.uploadCSVRequest(withQuery(path, { force: 1 }), sheet),
      },
    },
  })
}
