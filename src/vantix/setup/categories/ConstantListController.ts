import { markRaw } from 'vue'
import { hasNoError, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { deepCopy } from '@/common/screen/deepCopy'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { Table } from '@/common/ui/lists/Table'
import { WholeList } from '@/common/ui/lists/WholeList'
import { site } from '@/vantix/frame/siteCaches'
import type { Category } from '@/vantix/records/node'
import { CATEGORY_KINDS, type CategoryType } from './categoryKinds'

type CategoryForm = { Name: string; Remark: string }

/** The site's categories of one kind, for example those of assets. */
export class ConstantListController extends Controller {
  readonly categories = this.addController(new WholeList<Category>(() => this.kind.request()))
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
    const { cacheKey } = this.kind
    const { allRows, failed } = this.categories
    if (!failed && allRows.length) site[cacheKey] = markRaw(deepCopy(allRows))
  }

  openAddDialog(): Promise<void> {
    return this.openCategoryDialog(undefined, (form) => this.kind.add({ ...form, type: this.type }))
  }

  openEditDialog(category: Category): Promise<void> {
    return this.openCategoryDialog(category, async (form) => {
      const currentCategory = await this.categories.loadCurrentVersion(category)
      const { created_by, ...changed } = mergeChanges(currentCategory, category, { ...category, ...form })
      return this.kind.update(changed)
    })
  }

  private async openCategoryDialog(
    category: Category | undefined,
    write: (form: CategoryForm) => Promise<ApiReply>,
  ): Promise<void> {
    const isSaved = await openPrompt({
      heading: this.kind.label,
      fields: {
        Name: { type: 'text', label: LANG.NAME, initialValue: category?.Name, required: true },
        Remark: { type: 'lines', label: LANG.REMARKS, initialValue: String(category?.Remark ?? '') },
      },
      okLabel: LANG.SAVE,
      onSave: (form) =>
        this.sendWrite(`save ${category?.uuid ?? form.Name}`, () => write(form), { isAccepted: hasNoError }),
    })
    if (isSaved) await this.reload()
  }
}
