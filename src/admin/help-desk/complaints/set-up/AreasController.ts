import { nameChoices } from '@/admin/blocks/nameChoices'
import type { Area } from '@/common/complaints/complaintRecord'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { laidOver } from '@/common/screen/laidOver'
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

const formOf = (area?: Area) => ({ name: area?.name ?? '', clusters: clustersOf(area) })
type AreaForm = ReturnType<typeof formOf>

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
    const list = isCommon ? this.commonArea : this.customArea
    const before = formOf(area)
    await ask({
      heading: isCommon ? LANG.COMMON_AREA : LANG.CUSTOM_AREA,
      fields: {
        name: { type: 'text', label: LANG.NAME, needed: true, value: before.name },
        clusters: {
          type: 'many',
          label: LANG.CLUSTER,
          choices: nameChoices('block'),
          value: before.clusters,
          shown: () => isCommon,
        },
      },
      ok: LANG.SAVE,
      save: async (form) => {
        const tiesOf = ({ clusters }: AreaForm) => isCommon && { associated_with: JSON.stringify(clusters) }
        const post = async () => {
          if (!area) return DataService.postRequest('addTower', { tower: form.name, type, ...tiesOf(form) })
          const now = await list.current(area)
          const { name, clusters } = laidOver(formOf(now), before, form)
          return DataService.postRequest('updateCommonArea', { ...now, name, ...tiesOf({ name, clusters }) })
        }
        if (!(await this.send(`area ${area?.id ?? form.name}`, post, { accepted: isNoError }))) return false
        void list.reload().then(() => addConstantByType(list.rows, type, 'id'))
        this.changed()
        return true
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

  private async associate(user_id: number, areas: number[]): Promise<boolean> {
    const isComplete = passes([
      [!user_id, LANG.PLEASE_SELECT_UNIT, 'user_id'],
      [!areas.length, LANG.PLEASE_SELECT_TYPE, 'custom_area_id'],
    ])
    const custom_array = areas.map((custom_area_id) => ({ user_id, custom_area_id }))
    const post = () => DataService.postRequest('associateCustomConstant', { custom_array })
    if (!isComplete || !(await this.send(`associate ${user_id}`, post))) return false
    void this.getUserCustomArea(user_id)
    return true
  }
}
