import { isSuccess, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { rightsOn } from '@/common/rights/hasRight'
import { signedInUser } from '@/common/session/session'
import { ask } from '@/common/ui/dialogs/ask'
import { WholeList } from '@/common/ui/lists/WholeList'
import { ReportService } from '../api/ReportService'
import type { CustomReport } from '../records/report'
import { RecordList } from '../viewer/RecordList'

/** Lists and editors know a record by its `uuid`. A template has none, so its id stands in. */
export type Template = CustomReport & { uuid: string }

const FIELDS = {
  name: { type: 'text', label: `${LANG.NAME} *` },
  description: { type: 'text', label: LANG.DESCRIPTION },
  type: { type: 'choice', label: `${LANG.TYPE} *`, choices: [{ value: 'DSR', label: 'DSR' }], value: 'DSR' },
} as const

async function readTemplates(): Promise<ApiReply<Template[]>> {
  const reply = await ReportService.getReports()
  if (!Array.isArray(reply.data)) return reply as ApiReply<never>
  return { ...reply, data: reply.data.map((report) => ({ ...report, uuid: String(report.id) })) }
}

export class ReportsViewController extends RecordList<Template, Template> {
  readonly rights = rightsOn(signedInUser().permissions, 'PPM_PMS')
  readonly pages = this.has(new WholeList(readTemplates))

  override start(): void {
    super.start()
    this.pages.start()
  }

  recordOf(template: Template): Template {
    return template
  }

  async add(): Promise<void> {
    const question = { heading: LANG.ADD_REPORT, lines: [LANG.REPORT_TEMPLATE], ok: LANG.ADD_REPORT }
    if (!(await ask({ ...question, fields: FIELDS, save: this.create }))) return
    // The search may not match the new template.
    this.pages.search = ''
    await this.pages.reload()
  }

  private create(draft: Partial<CustomReport>) {
    const accepted = (reply: ApiReply) => isSuccess(reply) && Boolean(reply.data)
    return this.send('add', () => ReportService.saveReport(draft), { accepted })
  }
}
