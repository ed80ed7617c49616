import { isSuccess, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getRights } from '@/common/rights/hasRight'
import { getSignedInUser } from '@/common/session/session'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { WholeList } from '@/common/ui/lists/WholeList'
import { ReportService } from '../api/ReportService'
import type { CustomReport } from '../records/report'
import { RecordList } from '../viewer/RecordList'

/** Lists and editors need records with a `uuid`. A template has none, so its id is used as the `uuid`. */
export type Template = CustomReport & { uuid: string }

const TEMPLATE_FIELDS = {
  name: { type: 'text', label: `${LANG.NAME} *` },
  description: { type: 'text', label: LANG.DESCRIPTION },
  type: { type: 'choice', label: `${LANG.TYPE} *`, choices: [{ value: 'DSR', label: 'DSR' }], initialValue: 'DSR' },
} as const

async function requestTemplates(): Promise<ApiReply<Template[]>> {
  const reply = await ReportService.getReports()
  if (!Array.isArray(reply.data)) return reply as ApiReply<never>
  return { ...reply, data: reply.data.map((report) => ({ ...report, uuid: String(report.id) })) }
}

export class ReportsViewController extends RecordList<Template, Template> {
  readonly rights = getRights(getSignedInUser().permissions, 'PPM_PMS')
  readonly pages = this.addController(new WholeList(requestTemplates))

  override start(): void {
    super.start()
    this.pages.start()
  }

  getRecord(template: Template): Template {
    return template
  }

  async addTemplate(): Promise<void> {
    const question = { heading: LANG.ADD_REPORT, lines: [LANG.REPORT_TEMPLATE], okLabel: LANG.ADD_REPORT }
    if (!(await openPrompt({ ...question, fields: TEMPLATE_FIELDS, onSave: this.saveNewTemplate }))) return
    // Clear the search, because it might hide the new template.
    this.pages.search = ''
    await this.pages.reload()
  }

  private saveNewTemplate(draft: Partial<CustomReport>) {
    const isAccepted = (reply: ApiReply) => isSuccess(reply) && Boolean(reply.data)
    return this.sendWrite('add', () => ReportService.saveReport(draft), { isAccepted })
  }
}
