import { markRaw } from 'vue'
import { LANG } from '@/common/language/texts'
import { copy } from '@/common/screen/copy'
import { WholeList } from '@/common/ui/lists/WholeList'
import { EmployeeService } from '../api/EmployeeService'
import { askAndStore } from '../frame/askAndStore'
import { loadTeams } from '../frame/loadSite'
import { site, unread } from '../frame/siteCaches'
import type { Team } from '../records/people'
import { RecordList } from '../viewer/RecordList'

async function readTeams() {
  await loadTeams()
  return unread.has('teams') ? { status: 'error' as const } : copy(Object.values(site.teams))
}

/** Every change also reaches the site's teams, from which other screens name and assign them. */
export class TeamController extends RecordList<Team, Team> {
  readonly pages = this.has(new WholeList<Team>(readTeams))

  override start(): void {
    super.start()
    this.pages.start()
  }

  recordOf(team: Team): Team {
    return team
  }

  async addTeam(): Promise<void> {
    const fields = {
      Name: { type: 'text', label: LANG.NAME, needed: LANG.NAME_IS_MANDATORY, wide: true },
      Description: { type: 'lines', label: LANG.DESCRIPTION },
    } as const
    const team = await askAndStore(
      { heading: LANG.ADD_TEAM, fields, ok: LANG.SUBMIT_REQUEST },
      ({ Name, Description }) => EmployeeService.addTeam({ Name, ...(Description && { Description }) }),
    )
    if (team) await this.pages.reload()
  }

  override saved(team: Team): void {
    super.saved(team)
    site.teams = markRaw({ ...site.teams, [team._ID]: copy(team) })
  }

  async deleteTeam(team: Team): Promise<void> {
    this.deleted(team)
    await this.pages.reload()
  }
}
