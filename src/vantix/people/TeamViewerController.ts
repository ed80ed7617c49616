import { watch } from 'vue'
import { isSameId } from '@/common/format/lookupMaps'
import { LANG } from '@/common/language/texts'
import { getRights } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { toast } from '@/common/toast'
import { EmployeeService } from '../api/EmployeeService'
import { warningDelete } from '../frame/warningDelete'
import { pickEmployee } from '../pickers/pickAssignee'
import type { EmployeeNode, Team } from '../records/people'
import { RecordEditor } from '../viewer/RecordEditor'

export interface TeamViewerProps {
  object: Team
  // Callbacks instead of events, because a viewer that was closed during a save can't emit events.
  onSaved?: (team: Team) => unknown
  onDeleted?: (team: Team) => unknown
}

export class TeamViewerController extends Controller {
  readonly rights = getRights(getSignedInUser().permissions, 'PPM_EMP')
  readonly editor: RecordEditor<Team>

  constructor(private readonly props: TeamViewerProps) {
    super()
    const onSaved = () => props.onSaved?.(this.editor.record)
    this.editor = this.addController(new RecordEditor<Team>(props.object, EmployeeService.updateTeam, onSaved))
  }

  /** Shows the new values when the team is loaded again, for example after a save without a response. */
  override start(): void {
    this.onEnd(watch(() => this.props.object, this.editor.setRecordAndKeepEdits))
  }

  get team(): Team {
    return this.editor.record
  }

  async addMember(): Promise<void> {
    const employee = await pickEmployee()
    if (!employee) return
    const { uuid, user_id } = employee
    if (this.team.employees.some((member) => isSameId(member.user_id, user_id)))
      return toast('info', LANG.ALREADY_ASSOCIATED)
    await this.editor.saveThenShowEdits(
      ({ employees }) => ({ employees: [...employees, { uuid, user_id }] }),
      () => EmployeeService.updateTeam({ uuid: this.team.uuid, user_id }),
    )
  }

  async removeMember({ user_id }: EmployeeNode): Promise<void> {
    await this.editor.saveThenShowEdits(
      ({ employees }) => ({ employees: employees.filter((member) => member.user_id !== user_id) }),
      () => EmployeeService.removeEmployee({ uuid: this.team.uuid, user_id }),
    )
  }

  async deleteTeam(): Promise<void> {
    const { team } = this
    if (!(await warningDelete(team))) return
    if (await this.sendWrite('delete', () => EmployeeService.deleteTeam(team))) this.props.onDeleted?.(team)
  }
}
