import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import { containsText } from '@/common/ui/lists/matches'
import { PartsService } from '../api/PartsService'
import { addItem } from '../items/addItem'
import type { Part } from '../records/procurement'

const MOST_SHOWN = 50

export class AssociatePartsController extends Controller {
  // Frozen, so that thousands of items are not watched for changes.
  readonly offered = this.addController(
    new LoadedRecord(PartsService.getAllParts, (reply) => Object.freeze(getRowsIfList<Part>(reply))),
  )
  search = ''
  chosen?: Part
  private created: Part[] = []

  constructor(private readonly add: (part?: Part) => Promise<unknown>) {
    super()
  }

  override start(): void {
    void this.offered.load()
  }

  get found(): Part[] {
    return [...this.created, ...(this.offered.value ?? [])].filter((part) => containsText(part, this.search))
  }

  get shown(): Part[] {
    return this.found.slice(0, MOST_SHOWN)
  }

  addPart(): Promise<unknown> {
    // One that a later search hides would be added unseen.
    const part = this.shown.find(({ uuid }) => uuid === this.chosen?.uuid)
    return this.isPending('add') ? Promise.resolve() : this.latestResult('add', this.add(part))
  }

  async createPart(): Promise<void> {
    await addItem((item) => {
      this.created.unshift(item)
      this.search = ''
    })
  }
}
