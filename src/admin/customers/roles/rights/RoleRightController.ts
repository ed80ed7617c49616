import { watch } from 'vue'
import { parseJsonObject, parseJsonList } from '@/common/format/decoded'
import { isSameId } from '@/common/format/lookupMaps'
import { DataService } from '@/common/http/DataService'
import { isNoError, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { RightLetter } from '@/common/rights/hasRight'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import { CachedData } from '@/common/society/lookUp'
import { isFlagSet } from '@/common/society/records'
import { askBeforeDiscarding, confirmReplacing } from '@/common/ui/dialogs/backStack'
import { popupMsg } from '@/common/ui/messages'
import { AdminScreen } from '@/admin/shell/Screen'
import { getVisibleGroups, roleGroups, type RoleGroup } from '../roleGroups'
import { getPermissionChanges, convertPermissions, toPermissionMap, setLetter, applyPermissionChanges } from './matrix'
import type { PermissionMatrix, Right } from './matrix'

interface Module {
  name?: string
  rights?: Right[]
}

export const serviceRights = new CachedData<Right[]>(
  'servicerights',
  () => DataService.getRequest('getSocietyServiceRights'),
  (reply) => {
    const map = isNoError(reply)
      ? parseJsonObject<Record<string, { name?: string } | null>>((reply as ApiReply).data)
      : undefined
    return map && Object.entries(map).flatMap(([key, right]) => (right ? { key, name: right.name } : []))
  },
)

/** The rights of one role group at a time. */
export class RoleRightController extends AdminScreen {
  roleId?: number
  PERM: PermissionMatrix = {}
  showTab: 'modules' | 'services' | 'allowed' = 'modules'
  /** The place of the module on view. */
  selectedModuleIndex = 0
  /** What the ticks began from. */
  private storedPermissions: PermissionMatrix = {}

  readonly modules = this.addController(
    new LoadedRecord(
      () => DataService.getRequest('getSocietyModuleRights'),
      (reply) => getRowsIfList<Module>(reply)?.map((module) => ({ ...module, rights: parseJsonList(module.rights) })),
    ),
  )

  get group(): RoleGroup | undefined {
    return getVisibleGroups().find(({ id }) => Number(id) === this.roleId)
  }

  get hasUnsavedChanges(): boolean {
    return getPermissionChanges(this.storedPermissions, this.PERM).length > 0
  }

  /** Of the module on view, those that the group can be given. */
  get rightsData(): Right[] {
    const rights = this.modules.value?.[this.selectedModuleIndex]?.rights ?? []
    const isResidentGroup = ['resident', 'member'].includes(this.group?.name ?? '')
    return rights.filter((right) => !isResidentGroup || isFlagSet(right.is_for_resident))
  }

  /** All rights that the matrix grants, including those that no module and no service lists. */
  get grantedRights(): Right[] {
    const knownRights = [...(this.modules.value ?? []).flatMap(({ rights }) => rights), ...(serviceRights.value ?? [])]
    const keys = Object.keys(this.PERM).filter((key) => Object.values(this.PERM[key]!).includes(true))
    return keys.map((key) => knownRights.find((right) => right.key === key) ?? { key })
  }

  override start(): void {
    const hasUnsavedChanges = () => this.hasUnsavedChanges
    this.onEnd(askBeforeDiscarding(hasUnsavedChanges, this.discardChanges))
    this.onEnd(watch(() => roleGroups.value, this.onGroupsReloaded))
    void Promise.allSettled([roleGroups.reload(), serviceRights.load(), this.modules.load()])
  }

  /** Asks first when that would drop unsaved ticks. */
  async selectRole(id?: number): Promise<void> {
    if (!(await confirmReplacing())) return
    const load = async () => convertPermissions((await roleGroups.load()) && roleGroups.findById(id)?.permissions)
    const stored = await this.latestResult('groups', load())
    if (!stored) return
    this.roleId = id
    this.storedPermissions = stored
    this.discardChanges()
  }

  discardChanges(): void {
    this.PERM = { ...this.storedPermissions }
  }

  /** One box, or a whole column. Every other right stays as it is. */
  setPermission(rights: readonly Right[], letter: RightLetter, isOn: boolean): void {
    for (const { key } of rights) setLetter(this.PERM, key, letter, isOn)
  }

  /** Only the changed ticks are put into the rights that the group has by now. */
  async update(): Promise<void> {
    const { group } = this
    if (!group) return popupMsg({ error: LANG.FIRST_SELECT_ROLE })
    const editedPermissions = { ...this.PERM }
    const changes = getPermissionChanges(this.storedPermissions, editedPermissions)
    let permissions = {}
    const save = async () => {
      const { permissions: latestPermissions } = await roleGroups.loadCurrentVersion(group)
      permissions = toPermissionMap(applyPermissionChanges(latestPermissions, changes))
      return DataService.postRequest('updatePermissions', { id: group.id, permissions })
    }
    const reply = await this.sendWrite(`save ${group.id}`, save, { isAccepted: isNoError })
    if (!reply) return

    // The shared list is updated at once, or choosing the group again would show its old rights.
    const listedGroup = roleGroups.findById(group.id)
    if (listedGroup) listedGroup.permissions = permissions
    if (isSameId(group.id, this.roleId)) {
      this.PERM = applyPermissionChanges(permissions, getPermissionChanges(editedPermissions, this.PERM))
      this.storedPermissions = convertPermissions(permissions)
    }
    // The service answers with the rights of the person who saved, whichever group it was.
    const ownPermissions = parseJsonObject(reply.data)
    if (ownPermissions) this.shell.session.update({ permissions: Object.keys(ownPermissions) })
    await this.modules.load()
  }

  /** The groups have been read again. The ticks that are not saved yet stay. */
  private onGroupsReloaded(): void {
    if (!this.group) return
    const unsavedChanges = getPermissionChanges(this.storedPermissions, this.PERM)
    this.storedPermissions = convertPermissions(this.group.permissions)
    this.PERM = applyPermissionChanges(this.group.permissions, unsavedChanges)
  }
}
