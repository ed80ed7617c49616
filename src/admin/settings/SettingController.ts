import { closeViewOnBack } from '@/common/ui/dialogs/backStack'
import { advanceCharges, charges } from '../books/charge'
import { canAssignRoles } from '../menu'
import { AdminScreen } from '../shell/AdminScreen'
import { PasswordController } from '../customers/units/tools/PasswordController'
import { ConfigurationController } from './configuration/ConfigurationController'
import { DutyController } from './duty/DutyController'
import { FreezesController } from './freezes/FreezesController'
import { MeterSettingsController } from './meters/MeterSettingsController'
import { PaymentSettingsController } from './payments/PaymentSettingsController'
import { RemindersController } from './reminders/RemindersController'
import { SECTIONS, type Section } from './sections'
import { BILL_SEQUENCE_SERVICE, PAYMENT_SEQUENCE_SERVICE, SequencesController } from './sequences/SequencesController'
import { EmailTemplatesController } from './templates/EmailTemplatesController'

/** The society's settings. Most sections have their own controller, which starts when the person opens the section. */
export class SettingController extends AdminScreen {
  showsetting: Section = 'complaint'

  readonly configuration = this.addController(new ConfigurationController(this.shell, this.showSection))
  readonly payments = this.addController(new PaymentSettingsController())
  readonly billSequences = this.addController(new SequencesController(BILL_SEQUENCE_SERVICE))
  readonly paymentSequences = this.addController(new SequencesController(PAYMENT_SEQUENCE_SERVICE))
  readonly freezes = this.addController(new FreezesController())
  readonly meters = this.addController(new MeterSettingsController())
  readonly reminders = this.addController(new RemindersController())
  readonly templates = this.addController(new EmailTemplatesController())
  readonly passwords = this.addController(new PasswordController(() => canAssignRoles(this)))
  readonly duty = this.addController(new DutyController())

  /** Without charges, the society has no billing to configure. */
  get showBillConf(): boolean {
    return charges.rows.length > 0
  }

  get sections() {
    return SECTIONS.filter(({ key }) => key !== 'billing' || this.showBillConf)
  }

  override start(): void {
    this.configuration.start()
    void this.getResultIfLatest('charges', charges.load())

    const settingsDocuments = [this.configuration, this.payments, this.meters]
    const hasUnsavedEdits = () => settingsDocuments.some((settings) => settings.isChanged)
    this.onEnd(
      closeViewOnBack(hasUnsavedEdits, () => settingsDocuments.forEach((settings) => settings.discardEdits()), {
        hasChanges: hasUnsavedEdits,
      }),
    )
  }

  showSection(section: Section): void {
    this.showsetting = section
    const sectionControllers: Partial<Record<Section, { start(): void }[]>> = {
      payment: [this.payments],
      sequence: [this.billSequences, this.paymentSequences],
      freeze: [this.freezes],
      meter: [this.meters],
      reminder: [this.reminders],
      template: [this.templates],
    }
    sectionControllers[section]?.forEach((controller) => controller.start())
  }

  async openHistory(): Promise<void> {
    const loading = Promise.all([import('../billing/unit-charges/advances/advanceHistory'), advanceCharges.load()])
    const [advanceHistory] = (await this.getResultIfLatest('history', loading)) ?? []
    await advanceHistory?.askUnitAndOpenHistory()
  }
}
