import { DataService } from '@/common/http/DataService'
import { isNoError, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { createForm, type Fields } from '@/common/ui/inputs/fields'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { getChangedFields } from '../entries'

/** How one kind of document is numbered. */
export interface Sequence {
  id: number
  type?: string
  prefix?: string | null
  /** The number that counting starts from. */
  initial?: number | string | null
  /** The digits to which a number is filled up. */
  size?: number | string | null
}

interface Service {
  read: () => Promise<ApiReply>
  write: (sequence: Sequence) => Promise<ApiReply>
}

// Both services spell the reading path this way.
const [READ, WRITE] = ['getsequenceconfuration', 'updatesequenceconfiguration']

export const BILL_SEQUENCES: Service = {
  read: () => DataService.getRequest(READ),
  write: (sequence) => DataService.postRequest(WRITE, sequence),
}

export const PAYMENT_SEQUENCES: Service = {
  read: () => DataService.getPMTRequest(DataService.societyPath(READ)),
  write: (sequence) => DataService.postPMTRequest(DataService.societyPath(WRITE), sequence),
}

/** The number sequences of bills, or of payments. It needs nothing of the settings screen. */
export class SequencesController extends LoadedList<Sequence> {
  constructor(private readonly service: Service) {
    super(service.read)
  }

  override start(): void {
    void this.load()
  }

  async edit(sequence: Sequence): Promise<void> {
    const fields = {
      prefix: { type: 'text', label: LANG.NUMBER_PREFIX, initialValue: sequence.prefix ?? '' },
      initial: { type: 'number', label: LANG.INITIAL, min: 0, required: true, initialValue: sequence.initial ?? '' },
      size: { type: 'number', label: LANG.SIZE, min: 0, required: true, initialValue: sequence.size ?? '' },
    } satisfies Fields
    await askQuestion({
      heading: LANG.SEQUENCE_CONFIGURATION,
      lines: sequence.type ? [sequence.type] : [],
      fields,
      okLabel: LANG.UPDATE,
      onSave: (answers) => this.update(sequence, getChangedFields(createForm(fields), answers)),
    })
  }

  private async update(sequence: Sequence, edits: Partial<Sequence>): Promise<boolean> {
    const write = async () => this.service.write({ ...(await this.loadCurrentVersion(sequence)), ...edits })
    const reply = await this.sendWrite(`update ${sequence.id}`, write, { isAccepted: isNoError })
    void this.reload()
    return Boolean(reply)
  }
}
