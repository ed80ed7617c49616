import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import { containsText } from '@/common/ui/lists/matches'
import { PartsService } from '../api/PartsService'
import { addItem } from '../items/addItem'
import type { Part } from '../records/procurement'

const MAX_SHOWN_PARTS = 50

export class AssociatePartsController extends Controller {
  // Frozen, so that thousands of items are not watched for changes.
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

  addChosenPart(): Promise<unknown> {
    // One that a later search hides would be added unseen.
    const part = this.shownParts.find(({ uuid }) => uuid === this.chosenPart?.uuid)
    return this.isPending('add') ? Promise.resolve() : this.latestResult('add', this.addPart(part))
  }

  async createPart(): Promise<void> {
    await addItem((item) => {
      this.createdParts.unshift(item)
      this.search = ''
    })
  }
}
