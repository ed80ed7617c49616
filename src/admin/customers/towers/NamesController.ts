import { CONSTANTS } from '@/common/constants'
import { findCurrentVersion } from '@/common/http/current'
import { DataService } from '@/common/http/DataService'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'

export interface Named {
  id: number
  name: string
}

type Write = [path: string, body: object]

interface Kind {
  heading: string
  label: string
  list: string
  add: (name: string) => Write
  update: (row: Named) => Write
}

export const TOWERS: Kind = {
  heading: LANG.TOWER_LIST,
  label: LANG.TOWER_NAME,
  list: 'getAllTowers',
  add: (tower) => ['addTower', { type: 'tower', tower }],
  update: (row) => ['updateTower', row],
}

export const CLUSTERS: Kind = {
  heading: LANG.CLUSTER_LIST,
  label: LANG.CLUSTER_NAME,
  list: 'getAllCluster',
  add: (tower) => ['addTower', { type: 'block', tower }],
  update: (row) => ['updateCluster', row],
}

export const CATEGORIES: Kind = {
  heading: LANG.FLAT_CATEGORIES,
  label: LANG.CATEGORY_NAME,
  list: 'getAllFlatCategories',
  add: (name) => ['addFlatCategory', { name }],
  update: ({ id, name }) => ['updateFlatCategory', { id, fc: name }],
}

/** An imported name, such as "East Wing", may have blanks, and keeps them when it is changed. */
const isRestricted = (row?: Named) => !row || CONSTANTS.CONSNAME.test(row.name)

/** The towers, the clusters or the unit categories. They differ only in their calls. */
export class NamesController extends Controller {
  readonly names = this.addController(new LoadedRecord(this.getAll, getRowsIfList<Named>))

  constructor(
    readonly kind: Kind,
    private readonly changed: () => unknown,
  ) {
    super()
  }

  /** Without a row, the form of a new name. */
  async edit(row?: Named): Promise<void> {
    const { label } = this.kind
    const hint = isRestricted(row) ? LANG.LETTERS_DIGITS_AND_HYPHENS : undefined
    await askQuestion({
      heading: `${row ? LANG.EDIT : LANG.ADD}: ${label}`,
      fields: { name: { type: 'text', label, required: true, hint, initialValue: row?.name } },
      okLabel: LANG.SAVE,
      onSave: ({ name }) => this.save(name, row),
    })
  }

  private getAll() {
    return DataService.getRequest(this.kind.list)
  }

  private async save(name: string, row?: Named): Promise<boolean> {
    const isInvalid = isRestricted(row) && !CONSTANTS.CONSNAME.test(name)
    if (!validateForm([[isInvalid, LANG.LETTERS_DIGITS_AND_HYPHENS, 'name']])) return false
    const save = async () => {
      const now = row && (await findCurrentVersion(row, this.getAll()))
      return DataService.postRequest(...(now ? this.kind.update({ ...now, name }) : this.kind.add(name)))
    }
    if (!(await this.sendWrite(`save ${row?.id}`, save, { isAccepted: isNoError }))) return false
    void this.names.reload()
    this.changed()
    return true
  }
}
