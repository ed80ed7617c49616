import { LANG } from '@/common/language/texts'
import { getActiveSiteId } from '../api/AuthService'
import { SequenceService } from '../api/SequenceService'
import { askAndSave } from '../frame/askAndSave'
import type { SequenceKind } from '../records/stock'

/** Creates the number sequence for a type of document or for an item category. For a category, `type` is its name. */
export const createSequence = (type: string, initial = type.slice(0, 3)) =>
  SequenceService.createSequence({ site_id: getActiveSiteId()!, type, initial })

/** Opens the dialog that changes how documents of a type are numbered. An empty field leaves its setting unchanged. */
export const sequenceSetup = (type: SequenceKind) =>
  askAndSave(
    {
      heading: LANG.UPDATE_SEQUENCE,
      lines: [LANG.SEQUENCE_IS_AUTOMATIC],
      fields: {
        initial: { type: 'text', label: LANG.INITIAL, hint: LANG.SEQUENCE_INITIAL_HINT },
        size: { type: 'number', label: LANG.SIZE, hint: LANG.SEQUENCE_SIZE_HINT, min: 0 },
        sequence: { type: 'number', label: LANG.SEQUENCE, hint: LANG.SEQUENCE_START_HINT, min: 0 },
      },
    },
    ({ initial, ...numbers }) =>
      SequenceService.updateSequence({ initial: initial || undefined, ...numbers, site_id: getActiveSiteId()!, type }),
  )
