import { rowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { choose, type Source } from '@/common/ui/dialogs/choose'
import { AssetsService } from '../api/AssetsService'
import { site } from '../frame/siteCaches'
import { assetLabel, type AssetDisplay } from '../records/asset'

export async function searchAsset(str: string): Promise<AssetDisplay[]> {
  return str ? rowsOrThrow(await AssetsService.getAllAssetBySearch({ str })) : []
}

/** From the site's list; where the page has none, as on a phone, by asking the service. */
export function pickAsset(
  list: Source<AssetDisplay> = site.ASSETS_DISP ?? searchAsset,
  lead: string = LANG.PLEASE_CHOOSE_WHICH_ASSETS_YOU_WOULD_LIKE_TO_ASSOCIATE_WITH,
) {
  return choose({
    heading: LANG.PICK_ASSET,
    lead,
    list,
    beforeSearch: typeof list === 'function' ? LANG.START_TYPING_ASSET_NAME : undefined,
    label: assetLabel,
    detail: ({ loc, cat }) => [loc, cat].filter(Boolean).join(' · '),
    pick: 'one',
  })
}
