import { findCurrentVersion } from '@/common/http/currentVersion'
import { isSuccess, getRowsOrThrow } from '@/common/http/reply'
import { reportError } from '@/common/http/reportError'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { chooseFromList } from '@/common/ui/dialogs/choose'
import { containsText } from '@/common/ui/lists/containsText'
import { AssetsService } from '../api/AssetsService'
import { FormService } from '../api/FormService'
import type { Asset } from '../records/asset'
import { FORM_TYPE } from '../records/constants'
import type { StoredForm } from '../records/form'
import { parseStoredList, addId } from '../records/node'

/**
 * Lets the person choose a log book and attaches it to the asset. Returns its id, or undefined if none was attached.
 */
export async function associateAssetLog(asset: Asset): Promise<number | undefined> {
  let books: StoredForm[] | undefined
  const book = await chooseFromList({
    heading: LANG.LOG_BOOK,
    instruction: insertValues(LANG.CHOOSE_LOG_BOOK_FROM, { name: asset.Name }),
    list: async (search) => {
      books ??= getRowsOrThrow<StoredForm>(await FormService.getAllForm({ type: FORM_TYPE.LOG }))
      return books.filter(({ name }) => containsText(name, search))
    },
    label: ({ name }) => name ?? '',
    pick: 'one',
  })
  if (!book || parseStoredList(asset._log_forms).includes(book.id)) return book?.id

  const { uuid } = asset
  // The service replaces the complete list, so the latest one is loaded first.
  const attachLogBookToAsset = async () => {
    const { _log_forms } = await findCurrentVersion(asset, AssetsService.getAssetByUuid({ asset_uuid: uuid }))
    return AssetsService.updateAsset({ uuid, _log_forms: addId(_log_forms ?? [], book.id) })
  }
  return isSuccess(await attachLogBookToAsset().catch(reportError)) ? book.id : undefined
}
