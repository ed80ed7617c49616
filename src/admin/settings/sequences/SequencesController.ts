import { DataService } from '@/common/http/DataService'
import { hasNoError, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { createForm, type Fields } from '@/common/ui/inputs/fields'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { getChangedFields } from '../settingsEntries'

/** How the documents of one type are numbered. */
export interface Sequence {
  id: number
  type?: string
  prefix?: string | null
  /** The number at which counting starts. */
  initial?: number | string | null
  /** The number of digits to which a number is padded. */
  size?: number | string | null
}

interface SequenceService {
  load: () => Promise<ApiReply>
  save: (sequence: Sequence) => Promise<ApiReply>
}

// The first path contains a spelling mistake, but both services use it.
const [LOAD_PATH, SAVE_PATH] = ['getsequenceconfuration', 'updatesequenceconfiguration']

export const BILL_SEQUENCE_SERVICE: SequenceService = {
  load: () => DataService.getRequest(LOAD_PATH),
  save: (sequence) => DataService.postRequest(SAVE_PATH, sequence),
}

export const PAYMENT_SEQUENCE_SERVICE: SequenceService = {
  load: () => DataService.getPMTRequest(DataService.societyPath(LOAD_PATH)),
  save: (sequence) => DataService.postPMTRequest(DataService.societyPath(SAVE_PATH), sequence),
}

/** The number sequences of either bills or payments. */
export class SequencesController extends LoadedList<Sequence> {
  constructor(private readonly service: SequenceService) {
    super(service.load)
  }

  override start(): void {
    void this.load()
  }

  async openSequenceDialog(sequence: Sequence): Promise<void> {
    const fields = {
      prefix: { type: 'text', label: LANG.NUMBER_PREFIX, initialValue: sequence.prefix ?? '' },
      initial: { type: 'number', label: LANG.INITIAL, min: 0, required: true, initialValue: sequence.initial ?? '' },
      size: { type: 'number', label: LANG.SIZE, min: 0, required: true, initialValue: sequence.size ?? '' },
    } satisfies Fields
    await openPrompt({
      heading: LANG.SEQUENCE_CONFIGURATION,
      lines: sequence.type ? [sequence.type] : [],
      fields,
      okLabel: LANG.UPDATE,
      onSave: (answers) => this.saveSequence(sequence, getChangedFields(createForm(fields), answers)),
    })
  }

  private async saveSequence(sequence: Sequence, edits: Partial<Sequence>): Promise<boolean> {
    const save = async () => this.service.save({ ...(await this.loadCurrentVersion(sequence)), ...edits })
    const reply = await this.sendWrite(`update ${sequence.id}`, save, { isAccepted: hasNoError })
    void this.reload()
    return Boolean(reply)
  }
}
