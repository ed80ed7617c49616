import { distinguishEqualLabels } from '@/common/format/distinguishEqualLabels'
import { formatMoney } from '@/common/format/money'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { containsText } from '@/common/ui/lists/containsText'
import { PartsService } from '../api/PartsService'
import { addItem } from '../items/addItem'
import type { Part } from '../records/procurement'

const MAX_SHOWN_PARTS = 50

export class AssociatePartsController extends Controller {
  // The list is frozen, so that Vue doesn't make thousands of parts reactive.
  readonly allParts = this.addController(
    new LoadedRecord(PartsService.getAllParts, (reply) => Object.freeze(getRowsIfList<Part>(reply))),
  )
  search = ''
  chosenPart?: Part
  private createdParts: Part[] = []

  constructor(private readonly addPart: (part?: Part) => Promise<unknown>) {
    super()
  }

  override start(): void {
    void this.allParts.load()
  }

  get matchingParts(): Part[] {
    return [...this.createdParts, ...(this.allParts.value ?? [])].filter((part) => containsText(part, this.search))
  }

  get shownParts(): Part[] {
    return this.matchingParts.slice(0, MAX_SHOWN_PARTS)
  }

  get shownChoices() {
    const toChoice = (part: Part) => ({
      value: part,
      label: part.Name,
      getDetail: () => [part['Bar Code'], formatMoney(part.price)].filter(Boolean).join(' · '),
    })
    return distinguishEqualLabels(this.shownParts.map(toChoice))
  }

  addChosenPart(): Promise<unknown> {
    // Ignores a selected part that a later search has hidden, because the person would not see what is added.
    const part = this.shownParts.find(({ uuid }) => uuid === this.chosenPart?.uuid)
    return this.isPending('add') ? Promise.resolve() : this.getResultIfLatest('add', this.addPart(part))
  }

  async createPart(): Promise<void> {
    await addItem((part) => {
      this.createdParts.unshift(part)
      this.search = ''
    })
  }
}
