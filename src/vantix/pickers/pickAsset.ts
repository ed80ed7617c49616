import { getRowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { chooseFromList, type ChoiceSource } from '@/common/ui/dialogs/choose'
import { AssetsService } from '../api/AssetsService'
import { site } from '../frame/siteCaches'
import { getAssetLabel, type AssetDisplay } from '../records/asset'

export async function searchAsset(str: string): Promise<AssetDisplay[]> {
  return str ? getRowsOrThrow(await AssetsService.getAllAssetBySearch({ str })) : []
}

/** From the site's list; where the page has none, as on a phone, by asking the service. */
export function pickAsset(
  list: ChoiceSource<AssetDisplay> = site.ASSETS_DISP ?? searchAsset,
  lead: string = LANG.PLEASE_CHOOSE_WHICH_ASSETS_YOU_WOULD_LIKE_TO_ASSOCIATE_WITH,
) {
  return chooseFromList({
    heading: LANG.PICK_ASSET,
    instruction: lead,
    list,
    textBeforeSearch: typeof list === 'function' ? LANG.START_TYPING_ASSET_NAME : undefined,
    label: getAssetLabel,
    detail: ({ loc, cat }) => [loc, cat].filter(Boolean).join(' · '),
    pick: 'one',
  })
}
