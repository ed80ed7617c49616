import { getRowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { chooseFromList, type ChoiceSource } from '@/common/ui/dialogs/choose'
import { AssetsService } from '../api/AssetsService'
import { site } from '../frame/siteCaches'
import { getAssetLabel, type AssetSummary } from '../records/asset'

export async function searchAsset(searchText: string): Promise<AssetSummary[]> {
  return searchText ? getRowsOrThrow(await AssetsService.getAllAssetBySearch({ str: searchText })) : []
}

/** Searches the assets that the page has loaded. The phone app loads none, so there the service searches. */
export function pickAsset(
  list: ChoiceSource<AssetSummary> = site.ASSETS_DISP ?? searchAsset,
  instruction: string = LANG.PLEASE_CHOOSE_WHICH_ASSETS_YOU_WOULD_LIKE_TO_ASSOCIATE_WITH,
) {
  return chooseFromList({
    heading: LANG.PICK_ASSET,
    instruction,
    list,
    textBeforeSearch: typeof list === 'function' ? LANG.START_TYPING_ASSET_NAME : undefined,
    label: getAssetLabel,
    detail: ({ loc, cat }) => [loc, cat].filter(Boolean).join(' · '),
    pick: 'one',
  })
}
