import { getConstantNameChoices } from '@/admin/blocks/constantNameChoices'
import type { Area } from '@/common/complaints/complaintRecord'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { addConstantByType } from '@/common/society/globalCons'
import { openPrompt, type Choice } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { toIdChoices } from '@/common/ui/inputs/selection'
import { getUnitChoicesWithUserIds } from '@/common/ui/inputs/unitChoice'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { getAreaClusters } from '../areaClusters'

/** Connects a custom area with a unit. The `id` is that of the connection, not that of the area. */
export interface AreaAssociation {
  id: number
  user_id: number
  name?: string
  flat_no?: string
}

const toAreaForm = (area?: Area) => ({ name: area?.name ?? '', clusters: getAreaClusters(area) })
type AreaForm = ReturnType<typeof toAreaForm>

/** The common areas of the society, and the custom areas that belong to certain units. */
export class AreasController extends Controller {
  readonly commonArea = this.addController(new LoadedList<Area>(() => DataService.getRequest('getAllCommonArea')))
  readonly customArea = this.addController(new LoadedList<Area>(() => DataService.getRequest('getAllCustomArea')))
  readonly userCustomArea = this.addController(
    new LoadedList<AreaAssociation, number | undefined>((user) =>
      DataService.getRequest(user ? encodedPath`getCustomAreaByUserId/${user}` : 'getAllAssociatedCustomArea'),
    ),
  )

  constructor(private readonly onChanged: () => unknown) {
    super()
  }

  get unitChoices(): Choice[] {
    return getUnitChoicesWithUserIds()
  }

  /** If set, only the areas of this user's unit are listed. Otherwise, the areas of all units are listed. */
  get selectedUserId(): number | undefined {
    return this.userCustomArea.lastRequest?.search
  }

  override start(): void {
    void this.commonArea.load()
    void this.customArea.load()
    void this.getUserCustomArea()
  }

  async getUserCustomArea(userId?: number): Promise<void> {
    await this.userCustomArea.load(userId)
  }

  /** Without an `area`, the dialog adds a new one. */
  async openAreaDialog(type: Area['type'], area?: Area): Promise<void> {
    const isCommon = type === 'commonarea'
    const list = isCommon ? this.commonArea : this.customArea
    const initialForm = toAreaForm(area)
    await openPrompt({
      heading: isCommon ? LANG.COMMON_AREA : LANG.CUSTOM_AREA,
      fields: {
        name: { type: 'text', label: LANG.NAME, required: true, initialValue: initialForm.name },
        clusters: {
          type: 'many',
          label: LANG.CLUSTER,
          choices: getConstantNameChoices('block'),
          initialValue: initialForm.clusters,
          isVisible: () => isCommon,
        },
      },
      okLabel: LANG.SAVE,
      onSave: async (form) => {
        const createClusterFields = ({ clusters }: AreaForm) =>
          isCommon && { associated_with: JSON.stringify(clusters) }
        const sendArea = async () => {
          if (!area)
            return DataService.postRequest('addTower', { tower: form.name, type, ...createClusterFields(form) })
          const currentArea = await list.loadCurrentVersion(area)
          const { name, clusters } = mergeChanges(toAreaForm(currentArea), initialForm, form)
          return DataService.postRequest('updateCommonArea', {
            ...currentArea,
            name,
            ...createClusterFields({ name, clusters }),
          })
        }
        if (!(await this.sendWrite(`area ${area?.id ?? form.name}`, sendArea, { isAccepted: hasNoError }))) return false
        void list.reload().then(() => addConstantByType(list.rows, type, 'id'))
        this.onChanged()
        return true
      },
    })
  }

  async associateCustomArea(): Promise<void> {
    const getAreaChoices = () => toIdChoices(this.customArea.rows)
    await openPrompt({
      heading: LANG.ASSOCIATE,
      fields: {
        user_id: { type: 'search', label: LANG.UNIT, choices: this.unitChoices, initialValue: this.selectedUserId },
        custom_area_id: { type: 'many', label: LANG.CUSTOM_AREA, choices: getAreaChoices },
      },
      okLabel: LANG.SAVE,
      onSave: ({ user_id, custom_area_id }) => this.assignAreasToUnit(Number(user_id), custom_area_id),
    })
  }

  async deleteAssociatedCustomArea({ id }: AreaAssociation): Promise<void> {
    const sendDeletion = () => DataService.postRequest('deleteAssociatedCustomArea', { id })
    if (await this.sendWrite(`delete ${id}`, sendDeletion)) await this.userCustomArea.reload()
  }

  private async assignAreasToUnit(user_id: number, areaIds: number[]): Promise<boolean> {
    const isComplete = validateForm([
      [!user_id, LANG.PLEASE_SELECT_UNIT, 'user_id'],
      [!areaIds.length, LANG.PLEASE_SELECT_TYPE, 'custom_area_id'],
    ])
    const custom_array = areaIds.map((custom_area_id) => ({ user_id, custom_area_id }))
    const sendAreaAssignment = () => DataService.postRequest('associateCustomConstant', { custom_array })
    if (!isComplete || !(await this.sendWrite(`associate ${user_id}`, sendAreaAssignment))) return false
    void this.getUserCustomArea(user_id)
    return true
  }
}
