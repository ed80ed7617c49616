import { isSuccess } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { findMarkupInReply } from '@/admin/documents/formatFiles'
import { saveOrDeletePlanTemplateLink, TemplateService } from '@/admin/services/TemplateService'
import type { BillingDemoController } from './BillingDemoController'
import { loadSample, SAMPLE_FORMATS, type SampleFormat } from './sampleFormats'

/** Step 2 of the billing set-up: creates a template from a sample format, and assigns the template to the plan. */
export class FormatStepController extends Controller {
  selectFormateItem = SAMPLE_FORMATS[0]!
  readonly sampleMarkup = this.addController(
    new LoadedRecord(() => loadSample(this.selectFormateItem), findMarkupInReply),
  )
  /**
   * The id of the template that was created from each sample. If assigning a template fails, the next attempt uses the
   * same template.
   */
  private readonly templateIds = new Map<string, number>()

  constructor(private readonly wizard: BillingDemoController) {
    super()
  }

  override start(): void {
    const storedSample = this.wizard.billingSetUp.billingService.selectFormateItem as SampleFormat | undefined
    this.changeSelectItem(SAMPLE_FORMATS.find(({ id }) => id === storedSample?.id) ?? this.selectFormateItem)
  }

  changeSelectItem(sample: SampleFormat): void {
    this.selectFormateItem = sample
    void this.sampleMarkup.load()
  }

  async onBillFormateAdd(): Promise<void> {
    const { selectFormateItem, wizard } = this
    const [plan, markup] = [wizard.billPlan, this.sampleMarkup.value]
    const template_id = plan && markup && (await this.onBillTemplateAdd(selectFormateItem, markup))
    if (!template_id) return
    const planTemplate = { action: 'BILL_FORMAT', is_working: 1, name: plan.name, sub_action: plan.id, template_id }
    if (!(await this.sendWrite('map', () => saveOrDeletePlanTemplateLink(planTemplate), { successText: false }))) return
    wizard.billingSetUp.storeForLaterSteps({ selectFormateItem })
    wizard.continueFromStep('2')
  }

  private async onBillTemplateAdd({ id, title }: SampleFormat, body: string): Promise<number | undefined> {
    if (this.templateIds.has(id)) return this.templateIds.get(id)
    const reply = await this.sendWrite(
      'template',
      () => TemplateService.addTemplate({ name: title, body, type: 'View' }),
      {
        isAccepted: (reply) => isSuccess(reply) && Boolean(reply.data?.id),
        successText: false,
        failureText: (reply) => (isSuccess(reply) ? LANG.NOT_ACCEPTED : undefined),
      },
    )
    if (reply) this.templateIds.set(id, reply.data!.id)
    return reply?.data?.id
  }
}
