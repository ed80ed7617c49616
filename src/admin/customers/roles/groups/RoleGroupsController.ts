import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { openPrompt, confirmDeletion } from '@/common/ui/dialogs/ask'
import { getChoiceLabel } from '@/common/ui/inputs/selection'
import { Table } from '@/common/ui/lists/Table'
import { RELOAD_DELAY_MS, createSendOptionsForWarnings, getWarningMessage } from '../warningOptions'
import { getGroupName, getVisibleGroups, canManagePartners, roleGroups, type RoleGroup } from '../roleGroups'

const BASE_ROLES = [
  { value: 'admin', label: LANG.ADMIN },
  { value: 'groundstaff', label: LANG.STAFF },
  { value: 'resident', label: LANG.CUSTOMER },
  { value: 'partner', label: LANG.PARTNER },
]

export const allowedRoles = () => BASE_ROLES.filter(({ value }) => value !== 'partner' || canManagePartners())

/** Existing groups may have these roles, but a new group can't get them. */
const NOT_OFFERED_ROLES = [
  { value: 'supervisor', label: LANG.SUPERVISOR },
  { value: 'member', label: LANG.MEMBER },
  { value: 'tenant', label: LANG.TENANT },
  { value: 'vendor', label: LANG.VENDOR },
  { value: 'master', label: LANG.MASTER },
]

export const getBaseRoleLabel = (role?: string) => getChoiceLabel([...BASE_ROLES, ...NOT_OFFERED_ROLES], role ?? '')

const toRoleGroupForm = ({ designation_name, name, remarks }: RoleGroup): object => ({
  designation_name: designation_name ?? '',
  name,
  remarks: remarks ?? '',
})

export class RoleGroupsController extends Controller {
  readonly table = new Table(getVisibleGroups)

  async addRole(group?: RoleGroup): Promise<void> {
    const role = group?.name ?? 'admin'
    const choices = group ? [{ value: role, label: getBaseRoleLabel(role) }] : allowedRoles()
    await openPrompt({
      heading: group ? LANG.EDIT_ROLE_GROUP : LANG.ADD_ROLE_GROUP,
      fields: {
        designation_name: {
          type: 'text',
          label: LANG.ROLE_NAME,
          initialValue: group?.designation_name ?? '',
          required: `${LANG.ROLE_NAME_VALIDATION} !`,
        },
        name: {
          type: 'choice',
          label: LANG.ROLE,
          choices,
          initialValue: role,
          required: true,
          disabled: Boolean(group),
        },
        remarks: {
          type: 'lines',
          label: LANG.REMARKS,
          initialValue: group?.remarks ?? '',
          required: group && `${LANG.ROLE_REMARKS_VALIDATION} !`,
        },
      },
      okLabel: LANG.SAVE,
      onSave: (form) => this.saveGroup(form, group),
    })
  }

  async deleteRole(group: RoleGroup): Promise<void> {
    if (!(await confirmDeletion([LANG.DO_YOU_WANT_TO_DELETE_ROLE, getGroupName(group)]))) return
    const createDeleteRequest = (force: 0 | 1) => () =>
      DataService.deleteRequest(encodedPath`deleteRoleGroup/${group.id}/${force}`)
    const confirmedRequest = { question: getWarningMessage, request: createDeleteRequest(1) }
    if (!(await this.sendWrite(`delete ${group.id}`, createDeleteRequest(0), { confirmedRequest }))) return
    void roleGroups.reload()
    this.runLater('catch up', RELOAD_DELAY_MS, roleGroups.reload)
  }

  private async saveGroup(form: object, group?: RoleGroup): Promise<boolean> {
    const save = async () => {
      if (!group) return DataService.postRequest('addRoleGroup', form)
      const latestGroup = await roleGroups.loadCurrentVersion(group)
      return DataService.postRequest('updateRoleGroup', {
        ...latestGroup,
        ...mergeChanges(toRoleGroupForm(latestGroup), toRoleGroupForm(group), form),
      })
    }
    const reply = await this.sendWrite(`save ${group?.id}`, save, createSendOptionsForWarnings(isSuccess))
    if (reply) void roleGroups.reload()
    return Boolean(reply)
  }
}
