import { CONSTANTS } from '@/common/constants'
import { findCurrentVersion } from '@/common/http/currentVersion'
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'

export interface NamedRecord {
  id: number
  name: string
}

type WriteRequest = [path: string, body: object]

interface NameListSettings {
  heading: string
  label: string
  listPath: string
  createAddRequest: (name: string) => WriteRequest
  createUpdateRequest: (row: NamedRecord) => WriteRequest
}

export const TOWER_LIST_SETTINGS: NameListSettings = {
  heading: LANG.TOWER_LIST,
  label: LANG.TOWER_NAME,
  listPath: 'getAllTowers',
  createAddRequest: (tower) => ['addTower', { type: 'tower', tower }],
  createUpdateRequest: (row) => ['updateTower', row],
}

export const CLUSTER_LIST_SETTINGS: NameListSettings = {
  heading: LANG.CLUSTER_LIST,
  label: LANG.CLUSTER_NAME,
  listPath: 'getAllCluster',
  createAddRequest: (tower) => ['addTower', { type: 'block', tower }],
  createUpdateRequest: (row) => ['updateCluster', row],
}

export const CATEGORY_LIST_SETTINGS: NameListSettings = {
  heading: LANG.FLAT_CATEGORIES,
  label: LANG.CATEGORY_NAME,
  listPath: 'getAllFlatCategories',
  createAddRequest: (name) => ['addFlatCategory', { name }],
  createUpdateRequest: ({ id, name }) => ['updateFlatCategory', { id, fc: name }],
}

/** A name must match the pattern, unless it replaces an old name that doesn't match, such as "East Wing". */
const mustMatchPattern = (row?: NamedRecord) => !row || CONSTANTS.CONSNAME.test(row.name)

/** Manages the names of the towers, the clusters or the unit categories. Only the requests differ. */
export class NamesController extends Controller {
  readonly names = this.addController(new LoadedRecord(this.requestNames, getRowsIfList<NamedRecord>))

  constructor(
    readonly listSettings: NameListSettings,
    private readonly onChange: () => unknown,
  ) {
    super()
  }

  async openNameDialog(row?: NamedRecord): Promise<void> {
    const { label } = this.listSettings
    const hint = mustMatchPattern(row) ? LANG.LETTERS_DIGITS_AND_HYPHENS : undefined
    await openPrompt({
      heading: `${row ? LANG.EDIT : LANG.ADD}: ${label}`,
      fields: { name: { type: 'text', label, required: true, hint, initialValue: row?.name } },
      okLabel: LANG.SAVE,
      onSave: ({ name }) => this.saveName(name, row),
    })
  }

  private requestNames() {
    return DataService.getRequest(this.listSettings.listPath)
  }

  private async saveName(name: string, row?: NamedRecord): Promise<boolean> {
    const isInvalid = mustMatchPattern(row) && !CONSTANTS.CONSNAME.test(name)
    if (!validateForm([[isInvalid, LANG.LETTERS_DIGITS_AND_HYPHENS, 'name']])) return false
    const save = async () => {
      const latestRecord = row && (await findCurrentVersion(row, this.requestNames()))
      return DataService.postRequest(
        ...(latestRecord
          ? this.listSettings.createUpdateRequest({ ...latestRecord, name })
          : this.listSettings.createAddRequest(name)),
      )
    }
    if (!(await this.sendWrite(`save ${row?.id}`, save, { isAccepted: hasNoError }))) return false
    void this.names.reload()
    this.onChange()
    return true
  }
}
