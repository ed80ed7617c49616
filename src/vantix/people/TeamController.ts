import { markRaw } from 'vue'
import { LANG } from '@/common/language/texts'
import { deepCopy } from '@/common/screen/deepCopy'
import { WholeList } from '@/common/ui/lists/WholeList'
import { EmployeeService } from '../api/EmployeeService'
import { askAndSave } from '../frame/askAndSave'
import { loadTeams } from '../frame/loadSite'
import { site, failedCaches } from '../frame/siteCaches'
import type { Team } from '../records/people'
import { RecordList } from '../viewer/RecordList'

async function loadTeamRows() {
  await loadTeams()
  return failedCaches.has('teams') ? { status: 'error' as const } : deepCopy(Object.values(site.teams))
}

/** Each change is also stored in `site.teams`, because other screens read the teams from there. */
export class TeamController extends RecordList<Team, Team> {
  readonly pages = this.addController(new WholeList<Team>(loadTeamRows))

  override start(): void {
    super.start()
    this.pages.start()
  }

  getRecord(team: Team): Team {
    return team
  }

  async addTeam(): Promise<void> {
    const fields = {
      Name: { type: 'text', label: LANG.NAME, required: LANG.NAME_IS_MANDATORY, wide: true },
      Description: { type: 'lines', label: LANG.DESCRIPTION },
    } as const
    const team = await askAndSave(
      { heading: LANG.ADD_TEAM, fields, okLabel: LANG.SUBMIT_REQUEST },
      ({ Name, Description }) => EmployeeService.addTeam({ Name, ...(Description && { Description }) }),
    )
    if (team) await this.pages.reload()
  }

  override updateListedRecord(team: Team): void {
    super.updateListedRecord(team)
    site.teams = markRaw({ ...site.teams, [team._ID]: deepCopy(team) })
  }

  async deleteTeam(team: Team): Promise<void> {
    this.closeAndRemoveFromList(team)
    await this.pages.reload()
  }
}
