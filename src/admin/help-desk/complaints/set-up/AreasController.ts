import { getConstantNameChoices } from '@/admin/blocks/nameChoices'
import type { Area } from '@/common/complaints/complaintRecord'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { addConstantByType } from '@/common/society/globalCons'
import { askQuestion, type Choice } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { toIdChoices } from '@/common/ui/inputs/selection'
import { getUserChoices } from '@/common/ui/inputs/unitChoice'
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
  readonly commonArea = this.addController(new LoadedList<Area>(() => DataService.getRequest('getAllCommonArea')))
  readonly customArea = this.addController(new LoadedList<Area>(() => DataService.getRequest('getAllCustomArea')))
  readonly userCustomArea = this.addController(
    new LoadedList<Association, number | undefined>((user) =>
      DataService.getRequest(user ? encodedPath`getCustomAreaByUserId/${user}` : 'getAllAssociatedCustomArea'),
    ),
  )

  constructor(private readonly changed: () => unknown) {
    super()
  }

  get units(): Choice[] {
    return getUserChoices()
  }

  /** The user whose unit's areas are listed; without one, all are. */
  get unit(): number | undefined {
    return this.userCustomArea.lastRequest?.search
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
    await askQuestion({
      heading: isCommon ? LANG.COMMON_AREA : LANG.CUSTOM_AREA,
      fields: {
        name: { type: 'text', label: LANG.NAME, required: true, initialValue: before.name },
        clusters: {
          type: 'many',
          label: LANG.CLUSTER,
          choices: getConstantNameChoices('block'),
          initialValue: before.clusters,
          isVisible: () => isCommon,
        },
      },
      okLabel: LANG.SAVE,
      onSave: async (form) => {
        const tiesOf = ({ clusters }: AreaForm) => isCommon && { associated_with: JSON.stringify(clusters) }
        const post = async () => {
          if (!area) return DataService.postRequest('addTower', { tower: form.name, type, ...tiesOf(form) })
          const now = await list.loadCurrentVersion(area)
          const { name, clusters } = mergeChanges(formOf(now), before, form)
          return DataService.postRequest('updateCommonArea', { ...now, name, ...tiesOf({ name, clusters }) })
        }
        if (!(await this.sendWrite(`area ${area?.id ?? form.name}`, post, { isAccepted: isNoError }))) return false
        void list.reload().then(() => addConstantByType(list.rows, type, 'id'))
        this.changed()
        return true
      },
    })
  }

  async associateCustomArea(): Promise<void> {
    const areas = () => toIdChoices(this.customArea.rows)
    await askQuestion({
      heading: LANG.ASSOCIATE,
      fields: {
        user_id: { type: 'search', label: LANG.UNIT, choices: this.units, initialValue: this.unit },
        custom_area_id: { type: 'many', label: LANG.CUSTOM_AREA, choices: areas },
      },
      okLabel: LANG.SAVE,
      onSave: ({ user_id, custom_area_id }) => this.associate(Number(user_id), custom_area_id),
    })
  }

  async deleteAssociatedCustomArea({ id }: Association): Promise<void> {
    const post = () => DataService.postRequest('deleteAssociatedCustomArea', { id })
    if (await this.sendWrite(`delete ${id}`, post)) await this.userCustomArea.reload()
  }

  private async associate(user_id: number, areas: number[]): Promise<boolean> {
    const isComplete = validateForm([
      [!user_id, LANG.PLEASE_SELECT_UNIT, 'user_id'],
      [!areas.length, LANG.PLEASE_SELECT_TYPE, 'custom_area_id'],
    ])
    const custom_array = areas.map((custom_area_id) => ({ user_id, custom_area_id }))
    const post = () => DataService.postRequest('associateCustomConstant', { custom_array })
    if (!isComplete || !(await this.sendWrite(`associate ${user_id}`, post))) return false
    void this.getUserCustomArea(user_id)
    return true
  }
}
