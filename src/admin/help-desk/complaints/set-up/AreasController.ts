import { nameChoices } from '@/admin/blocks/nameChoices'
import type { Area } from '@/common/complaints/complaintRecord'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { addConstantByType } from '@/common/society/globalCons'
import { ask, type Choice } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
import { choicesById } from '@/common/ui/inputs/selection'
import { unitsByUserId } from '@/common/ui/inputs/unitChoice'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { clustersOf } from '../clustersOf'

/** A custom area of one unit. Its `id` is the association's. */
export interface Association {
  id: number
  user_id: number
  name?: string
  flat_no?: string
}

/** The places of the whole society, and those that belong to certain units. */
export class AreasController extends Controller {
  readonly commonArea = this.has(new LoadedList<Area>(() => DataService.getRequest('getAllCommonArea')))
  readonly customArea = this.has(new LoadedList<Area>(() => DataService.getRequest('getAllCustomArea')))
  readonly userCustomArea = this.has(
    new LoadedList<Association, number | undefined>((user) =>
      DataService.getRequest(user ? at`getCustomAreaByUserId/${user}` : 'getAllAssociatedCustomArea'),
    ),
  )

  constructor(private readonly changed: () => unknown) {
    super()
  }

  get units(): Choice[] {
    return unitsByUserId()
  }

  /** The user whose unit's areas are listed; without one, all are. */
  get unit(): number | undefined {
    return this.userCustomArea.asked?.search
  }

  override start(): void {
    void this.commonArea.load()
    void this.customArea.load()
    void this.getUserCustomArea()
  }

  async getUserCustomArea(user?: number): Promise<void> {
    await this.userCustomArea.load(user)
  }

  /** The dialog of a new area, or of this one. */
  async editArea(type: Area['type'], area?: Area): Promise<void> {
    const isCommon = type === 'commonarea'
    await ask({
      heading: isCommon ? LANG.COMMON_AREA : LANG.CUSTOM_AREA,
      fields: {
        name: { type: 'text', label: LANG.NAME, needed: true, value: area?.name },
        clusters: {
          type: 'many',
          label: LANG.CLUSTER,
          choices: nameChoices('block'),
          value: clustersOf(area),
          shown: () => isCommon,
        },
      },
      ok: LANG.SAVE,
      save: ({ name, clusters }) => {
        const ties = isCommon && { associated_with: JSON.stringify(clusters) }
        if (area) return this.saveArea(type, 'updateCommonArea', { ...area, name, ...ties })
        return this.saveArea(type, 'addTower', { tower: name, type, ...ties })
      },
    })
  }

  async associateCustomArea(): Promise<void> {
    const areas = () => choicesById(this.customArea.rows)
    await ask({
      heading: LANG.ASSOCIATE,
      fields: {
        user_id: { type: 'search', label: LANG.UNIT, choices: this.units, value: this.unit },
        custom_area_id: { type: 'many', label: LANG.CUSTOM_AREA, choices: areas },
      },
      ok: LANG.SAVE,
      save: ({ user_id, custom_area_id }) => this.associate(Number(user_id), custom_area_id),
    })
  }

  async deleteAssociatedCustomArea({ id }: Association): Promise<void> {
    const post = () => DataService.postRequest('deleteAssociatedCustomArea', { id })
    if (await this.send(`delete ${id}`, post)) await this.userCustomArea.reload()
  }

  private async saveArea(type: Area['type'], path: string, body: object): Promise<boolean> {
    if (!(await this.send('area', () => DataService.postRequest(path, body), { accepted: isNoError }))) return false
    const list = type === 'commonarea' ? this.commonArea : this.customArea
    void list.reload().then(() => addConstantByType(list.rows, type, 'id'))
    this.changed()
    return true
  }

  private async associate(user_id: number, areas: number[]): Promise<boolean> {
    const isComplete = passes([
      [!user_id, LANG.PLEASE_SELECT_UNIT, 'user_id'],
      [!areas.length, LANG.PLEASE_SELECT_TYPE, 'custom_area_id'],
    ])
    const custom_array = areas.map((custom_area_id) => ({ user_id, custom_area_id }))
    const post = () => DataService.postRequest('associateCustomConstant', { custom_array })
    if (!isComplete || !(await this.send('associate', post))) return false
    void this.getUserCustomArea(user_id)
    return true
  }
}
