import { MarketService } from '@/admin/services/MarketService'
import { createMap } from '@/common/format/lookupMaps'
import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import type { UserEntry } from '@/common/society/records'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import type { Market } from '../market'
import { openBlockDialog, type BlockValue } from './blocking'

export interface AppUser {
  user_id: number | string
}

/** The people who use the marketplace. Its service only knows their ids, so the main API provides their names. */
export class AppUsersController extends Controller {
  allUsersList: Record<string, UserEntry> = {}
  readonly appUserList: LoadedList<AppUser, BlockValue> = this.addController(
    new LoadedList((block) => MarketService.appUserList({ societyUUID: this.getMarket().society_uuid, block })),
  )

  constructor(private readonly getMarket: () => Market) {
    super()
  }

  /** 1 while the blocked users are listed, 0 while the others are listed. */
  get listedBlockValue(): BlockValue {
    return this.appUserList.lastRequest?.search ?? 0
  }

  getUserName(id: number | string = ''): string {
    return this.allUsersList[id]?.name ?? String(id)
  }

  async getUsersList(): Promise<void> {
    const reply = await this.getAcceptedReply('users', MarketService.getUsersList(), { isAccepted: containsList })
    if (reply) this.allUsersList = createMap(parseListReply<UserEntry>(reply).rows, 'id')
  }

  async getAllAppUsers(block: BlockValue): Promise<void> {
    await this.appUserList.load(block)
  }

  async blockUser({ user_id }: AppUser, value: BlockValue): Promise<void> {
    await openBlockDialog(this.getUserName(user_id), value, this.getMarket(), async (body) => {
      const reply = await this.sendWrite(`block ${user_id}`, () => MarketService.blockAppUser(user_id, body))
      if (reply) void this.getAllAppUsers(0)
      return reply
    })
  }
}
