import { markRaw } from 'vue'
import { isNoError, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { deepCopy } from '@/common/screen/copy'
import { mergeChanges } from '@/common/screen/laidOver'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { Table } from '@/common/ui/lists/Table'
import { WholeList } from '@/common/ui/lists/WholeList'
import { site } from '@/vantix/frame/siteCaches'
import type { Category } from '@/vantix/records/node'
import { CATEGORY_KINDS, type CategoryType } from './categoryKinds'

type CategoryForm = { Name: string; Remark: string }

/** The site's categories of one kind. */
export class ConstantListController extends Controller {
  readonly categories = this.addController(new WholeList<Category>(() => this.kind.list()))
  readonly table = new Table(() => this.categories.allRows, { pageSize: 25, sort: { key: 'Name', descending: true } })

  constructor(private readonly type: CategoryType) {
    super()
  }

  get kind() {
    return CATEGORY_KINDS[this.type]
  }

  override start(): void {
    void this.reload()
  }

  async reload(): Promise<void> {
    await this.categories.reload()
    const { cache } = this.kind
    const { allRows, failed } = this.categories
    if (!failed && allRows.length) site[cache] = markRaw(deepCopy(allRows))
  }

  add(): Promise<void> {
    return this.askFor(undefined, (form) => this.kind.add({ ...form, type: this.type }))
  }

  edit(category: Category): Promise<void> {
    return this.askFor(category, async (form) => {
      const now = await this.categories.loadCurrentVersion(category)
      const { created_by, ...changed } = mergeChanges(now, category, { ...category, ...form })
      return this.kind.update(changed)
    })
  }

  private async askFor(known: Category | undefined, write: (form: CategoryForm) => Promise<ApiReply>): Promise<void> {
    const isSaved = await askQuestion({
      heading: this.kind.label,
      fields: {
        Name: { type: 'text', label: LANG.NAME, initialValue: known?.Name, required: true },
        Remark: { type: 'lines', label: LANG.REMARKS, initialValue: String(known?.Remark ?? '') },
      },
      okLabel: LANG.SAVE,
      onSave: (form) =>
        this.sendWrite(`save ${known?.uuid ?? form.Name}`, () => write(form), { isAccepted: isNoError }),
    })
    if (isSaved) await this.reload()
  }
}
