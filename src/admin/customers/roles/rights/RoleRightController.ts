import { watch } from 'vue'
import { parseJsonObject, parseJsonList } from '@/common/format/parseJson'
import { isSameId } from '@/common/format/lookupMaps'
import { DataService } from '@/common/http/DataService'
import { hasNoError, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { RightLetter } from '@/common/rights/hasRight'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { CachedData } from '@/common/society/LookUpList'
import { isFlagSet } from '@/common/society/records'
import { askBeforeDiscarding, confirmDiscardingInput } from '@/common/ui/dialogs/backStack'
import { popupMsg } from '@/common/ui/messages'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { getVisibleGroups, roleGroups, type RoleGroup } from '../roleGroups'
import {
  getPermissionChanges,
  convertPermissions,
  toPermissionMap,
  setLetter,
  applyPermissionChanges,
} from './permissionMatrix'
import type { PermissionMatrix, Right } from './permissionMatrix'

interface Module {
  name?: string
  rights?: Right[]
}

export const serviceRights = new CachedData<Right[]>(
  'servicerights',
  () => DataService.getRequest('getSocietyServiceRights'),
  (reply) => {
    const rightsByKey = hasNoError(reply)
      ? parseJsonObject<Record<string, { name?: string } | null>>((reply as ApiReply).data)
      : undefined
    return (
      rightsByKey && Object.entries(rightsByKey).flatMap(([key, right]) => (right ? { key, name: right.name } : []))
    )
  },
)

/** Edits the rights of one role group at a time. */
export class RoleRightController extends AdminScreen {
  roleId?: number
  PERM: PermissionMatrix = {}
  showTab: 'modules' | 'services' | 'allowed' = 'modules'
  selectedModuleIndex = 0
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

  get rightsData(): Right[] {
    const rights = this.modules.value?.[this.selectedModuleIndex]?.rights ?? []
    const isResidentGroup = ['resident', 'member'].includes(this.group?.name ?? '')
    return rights.filter((right) => !isResidentGroup || isFlagSet(right.is_for_resident))
  }

  /** All ticked rights, including those that belong to no listed module or service. */
  get grantedRights(): Right[] {
    const knownRights = [...(this.modules.value ?? []).flatMap(({ rights }) => rights), ...(serviceRights.value ?? [])]
    const keys = Object.keys(this.PERM).filter((key) => Object.values(this.PERM[key]!).includes(true))
    return keys.map((key) => knownRights.find((right) => right.key === key) ?? { key })
  }

  override start(): void {
    const hasUnsavedChanges = () => this.hasUnsavedChanges
    this.onEnd(askBeforeDiscarding(hasUnsavedChanges, this.discardChanges))
    this.onEnd(watch(() => roleGroups.value, this.reapplyUnsavedChanges))
    void Promise.allSettled([roleGroups.reload(), serviceRights.load(), this.modules.load()])
  }

  async selectRole(id?: number): Promise<void> {
    if (!(await confirmDiscardingInput())) return
    const load = async () => convertPermissions((await roleGroups.load()) && roleGroups.findById(id)?.permissions)
    const storedPermissions = await this.getResultIfLatest('groups', load())
    if (!storedPermissions) return
    this.roleId = id
    this.storedPermissions = storedPermissions
    this.discardChanges()
  }

  discardChanges(): void {
    this.PERM = { ...this.storedPermissions }
  }

  /** `rights` contains one right for a single checkbox, and all rights of the table for a whole column. */
  setPermission(rights: readonly Right[], letter: RightLetter, isOn: boolean): void {
    for (const { key } of rights) setLetter(this.PERM, key, letter, isOn)
  }

  /** Applies only the person's changes to the latest permissions, so that a colleague's changes are kept. */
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
    const reply = await this.sendWrite(`save ${group.id}`, save, { isAccepted: hasNoError })
    if (!reply) return

    // Updates the cached group at once. Otherwise, its old rights would appear when the group is chosen again.
    const listedGroup = roleGroups.findById(group.id)
    if (listedGroup) listedGroup.permissions = permissions
    if (isSameId(group.id, this.roleId)) {
      this.PERM = applyPermissionChanges(permissions, getPermissionChanges(editedPermissions, this.PERM))
      this.storedPermissions = convertPermissions(permissions)
    }
    // The reply contains the rights of the person who saved, not those of the changed group.
    const ownPermissions = parseJsonObject(reply.data)
    if (ownPermissions) this.shell.session.update({ permissions: Object.keys(ownPermissions) })
    await this.modules.load()
  }

  /** Called when the role groups have been loaded again. */
  private reapplyUnsavedChanges(): void {
    if (!this.group) return
    const unsavedChanges = getPermissionChanges(this.storedPermissions, this.PERM)
    this.storedPermissions = convertPermissions(this.group.permissions)
    this.PERM = applyPermissionChanges(this.group.permissions, unsavedChanges)
  }
}
