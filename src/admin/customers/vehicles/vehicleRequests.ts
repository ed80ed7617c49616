// Shared by the lists of vehicles, parking slots and access cards.
import { computed } from 'vue'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { getNameTable } from '@/common/society/globalCons'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { getUnitChoicesWithUserIds } from '@/common/ui/inputs/unitChoice'

export type Id = number | string

export const PAGE_SIZE = 20

/** Requests about vehicles, parking slots and access expect PUT for a new record, and POST for a change. */
export const saveRecord = (path: string, id: Id | null | undefined, record: object) =>
  id ? DataService.postRequest(encodedPath`${path}/${id}`, record) : DataService.putRequest(path, record)

export const unitChoices = computed(getUnitChoicesWithUserIds)

export const getUnitNumber = ({ user_id, unit_no }: { user_id?: Id | null; unit_no?: string | null }) =>
  getNameTable('flat')[user_id ?? ''] ?? unit_no ?? ''

export const confirmRemoval = (lines: readonly string[], okLabel: string = LANG.REMOVE) =>
  openPrompt({ heading: LANG.TITLE_WAR, lines, okLabel, isDangerous: true })
