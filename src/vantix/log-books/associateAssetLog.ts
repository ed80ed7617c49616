import { current } from '@/common/http/current'
import { isSuccess, rowsOrThrow } from '@/common/http/reply'
import { unexpected } from '@/common/http/unexpected'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { choose } from '@/common/ui/dialogs/choose'
import { matches } from '@/common/ui/lists/matches'
import { AssetsService } from '../api/AssetsService'
import { FormService } from '../api/FormService'
import type { Asset } from '../records/asset'
import { FORM_TYPE } from '../records/constants'
import type { StoredForm } from '../records/form'
import { listOf, withId } from '../records/node'

/** Asks for one of the site's log books and gives it to the asset. The book's id; undefined when the asset has not got it. */
export async function associateAssetLog(asset: Asset): Promise<number | undefined> {
  let books: StoredForm[] | undefined
  const book = await choose({
    heading: LANG.LOG_BOOK,
    lead: fill(LANG.CHOOSE_LOG_BOOK_FROM, { name: asset.Name }),
    list: async (search) => {
      books ??= rowsOrThrow<StoredForm>(await FormService.getAllForm({ type: FORM_TYPE.LOG }))
      return books.filter(({ name }) => matches(name, search))
    },
    label: ({ name }) => name ?? '',
    pick: 'one',
  })
  if (!book || listOf(asset._log_forms).includes(book.id)) return book?.id

  const { uuid } = asset
  // The list is written whole.
  const save = async () => {
    const { _log_forms } = await current(asset, AssetsService.getAssetByUuid({ asset_uuid: uuid }))
    return AssetsService.updateAsset({ uuid, _log_forms: withId(_log_forms ?? [], book.id) })
  }
  return isSuccess(await save().catch(unexpected)) ? book.id : undefined
}
