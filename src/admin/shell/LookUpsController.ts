import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { isSuccess, parseListReply, type ApiReply } from '@/common/http/reply'
import { globalCons } from '@/common/society/globalCons'
import type { UserEntry } from '@/common/society/records'
import { SocietyController } from '@/common/society/SocietyController'
import { getAllAssetDisplay, getAllCategoriesBySociety } from '../services/assetLookUps'
import { BillService } from '../services/BillService'

/** Adds the look-up lists that only the administration app needs, such as the assets. */
export class LookUpsController extends SocietyController {
  override async getBillType(): Promise<void> {
    const userPlans = this.trackLookUpRead('plans', BillService.getUserBillType())
    await super.getBillType()
    globalCons.bill_types = (await userPlans) ?? globalCons.bill_types
  }

  /** Loads the assets. Only the few screens that show them call this, because a site has thousands. */
  async initVantixConstants(): Promise<void> {
    await Promise.all([
      this.loadAssetLookUpOnce('assets', getAllAssetDisplay),
      this.loadAssetLookUpOnce('asset_categories', getAllCategoriesBySociety),
    ])
  }

  getUserDetailById<User = UserEntry>(id: number): Promise<User | undefined> {
    return this.getResultIfLatest('user', DataService.getRequest<User>(encodedPath`userDetailsById/${id}`))
  }

  async getLogoUrl(id: number): Promise<string | undefined> {
    const reply = await this.getResultIfLatest(
      'logo',
      DataService.getRequest<{ img?: string }>(encodedPath`societyImgPath/${id}`),
    )
    return isSuccess(reply) ? reply?.img : undefined
  }

  private async loadAssetLookUpOnce(
    table: 'assets' | 'asset_categories',
    request: () => Promise<ApiReply>,
  ): Promise<void> {
    if (globalCons[table]) return
    const reply = await this.getResultIfLatest(table, ignoreFailure(request()))
    if (!reply?.data) return
    globalCons[table] = Object.fromEntries(parseListReply<{ _ID: string }>(reply).rows.map((row) => [row._ID, row]))
  }
}
