import type { Complaint } from '@/common/complaints/complaintRecord'
import { encodedPath } from '@/common/http/address'
import { parseJsonList } from '@/common/format/parseJson'
import { DataService } from '@/common/http/DataService'
import { requireUnchanged, loadOrThrow } from '@/common/http/currentVersion'
import { hasNoError, getReplyMessage, getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller, type SendOptions } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { showTableDetail } from '@/common/ui/dialogs/details'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { ESCALATED_COLUMNS } from './columns'

export type EscalationCategory = 'NOT_CLOSED' | 'NOT_ASSIGNED'

export interface EscalationLevel {
  id?: number
  category?: EscalationCategory
  /** The number of the level within its category, from 1. */
  level: number
  name?: string | null
  emails?: string | null
}

export const createSendOptions = (defaultText: string): SendOptions<ApiReply> => ({
  isAccepted: hasNoError,
  successText: (reply) => getReplyMessage(reply) ?? defaultText,
  fallbackText: LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN,
})

const requestLevels = () => DataService.getRequest(DataService.societyPath('escalationLevel'))
const getLevelPath = ({ level }: EscalationLevel, action: string) =>
  DataService.societyPath(encodedPath`level/${level}/${action}`)
const toLevelForm = ({ name, emails }: Partial<EscalationLevel>) => ({ name: name ?? '', emails: emails ?? '' })
type LevelForm = ReturnType<typeof toLevelForm>

/** The levels of escalation: who is informed first, second and so on if a complaint is not closed or not assigned. */
export class LevelsController extends Controller {
  readonly levels = this.addController(new LoadedList<EscalationLevel>(requestLevels))

  override start(): void {
    void this.levels.load()
  }

  getCategoryLevels(category: EscalationCategory): EscalationLevel[] {
    return this.levels.rows.filter((level) => level.category === category).sort((one, other) => one.level - other.level)
  }

  async addEscalation(category: EscalationCategory): Promise<void> {
    await this.openLevelDialog(LANG.ADD_ESCALATION, {}, (form) => this.addLevel(category, form))
  }

  async editEscalation(level: EscalationLevel): Promise<void> {
    const initialForm = toLevelForm(level)
    await this.openLevelDialog(`${LANG.LEVEL_OF_ESCALATION} ${level.level}`, level, (form) => {
      const createRequestBody = (currentLevel: EscalationLevel) => ({
        ...mergeChanges<Partial<EscalationLevel>>(currentLevel, initialForm, form),
        status: 1,
      })
      return this.sendLevelAction(level, 'updateEscalationLevel', LANG.UPDATED_SUCCESSFULLY, createRequestBody)
    })
  }

  async deleteEscalation(level: EscalationLevel): Promise<void> {
    await openPrompt({
      heading: LANG.DELETE,
      lines: [`${LANG.LEVEL_OF_ESCALATION} ${level.level}: ${level.name ?? ''}`],
      okLabel: LANG.DELETE,
      isDangerous: true,
      onSave: () => this.sendLevelAction(level, 'deleteEscalationLevel', LANG.LEVEL_DELETED),
    })
  }

  async notifyEscalation(level: EscalationLevel): Promise<void> {
    await this.sendLevelAction(level, 'escalateComplaint', LANG.NOTIFIED)
  }

  async getEscalationComplaints(level: EscalationLevel): Promise<void> {
    const request = DataService.getRequest<ApiReply<{ complaints?: Complaint[] }>>(
      getLevelPath(level, 'escalatedComplaints'),
      { category: level.category },
    )
    const reply = await this.getAcceptedReply('complaints', request, { failureTone: 'warning', place: 'panel' })
    if (!reply) return
    const complaints = parseJsonList(reply.data?.complaints)
    await showTableDetail(LANG.ESCALATED_COMPLAINTS, complaints, { columns: ESCALATED_COLUMNS })
  }

  private async openLevelDialog(
    heading: string,
    level: Partial<EscalationLevel>,
    save: (form: LevelForm) => Promise<boolean>,
  ) {
    const { name, emails } = toLevelForm(level)
    await openPrompt({
      heading,
      fields: {
        name: { type: 'text', label: LANG.NAME, required: true, initialValue: name },
        emails: { type: 'lines', label: LANG.EMAILS_SEPREATED_BY_COMA, initialValue: emails },
      },
      okLabel: LANG.SAVE,
      onSave: (form) =>
        validateForm([
          [form.name.length > 60, LANG.LEVEL_NAME_TOO_LONG, 'name'],
          [form.emails.length > 150, LANG.EMAILS_SHOULD_BE_150_CHARACTERS, 'emails'],
        ]) && save(form),
    })
  }

  /** Loads the levels again to find the next number, because a colleague may just have added a level. */
  private addLevel(category: EscalationCategory, form: LevelForm): Promise<boolean> {
    const addLevelWithNextNumber = async () => {
      const levels = getRowsOrThrow<EscalationLevel>(await loadOrThrow(requestLevels()))
      const levelNumbers = levels.map((other) => (other.category === category && Number(other.level)) || 0)
      const level = { category, level: Math.max(0, ...levelNumbers) + 1, ...form, status: 1 }
      return DataService.postRequest(DataService.societyPath('addEscalationLevel'), level)
    }
    return this.sendAndReload(`add ${category} ${form.name}`, addLevelWithNextNumber, LANG.ESCALATION_LEVEL_ADDED)
  }

  private sendLevelAction(
    level: EscalationLevel,
    action: string,
    successText: string,
    createRequestBody?: (currentLevel: EscalationLevel) => object,
  ): Promise<boolean> {
    const sendActionForCurrentLevel = async () => {
      const currentLevelPromise = this.levels.loadCurrentVersion(level)
      const currentLevel = await (createRequestBody
        ? currentLevelPromise
        : requireUnchanged(level, currentLevelPromise, 'level', 'name'))
      return DataService.postRequest(
        getLevelPath(currentLevel, action),
        createRequestBody?.(currentLevel) ?? currentLevel,
      )
    }
    return this.sendAndReload(`${action} ${level.id}`, sendActionForCurrentLevel, successText)
  }

  private async sendAndReload(name: string, request: () => Promise<ApiReply>, successText: string): Promise<boolean> {
    return Boolean(
      await this.sendWrite(name, request, { ...createSendOptions(successText), reloadAfterwards: this.levels.reload }),
    )
  }
}
