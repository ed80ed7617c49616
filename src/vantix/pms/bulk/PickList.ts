import { WholeList } from '@/common/ui/lists/WholeList'

export class PickList<Row extends { _ID?: number }> extends WholeList<Row> {
  private pickedKeys = new Set<Row['_ID']>()

  /** The ids of the picked rows that are still in the list. They are texts, because the service expects texts. */
  get pickedIds(): string[] {
    return this.pickedKeys.size ? this.allRows.filter(this.isPicked).map(({ _ID }) => String(_ID)) : []
  }

  get areAllPicked(): boolean {
    return this.matchingRows.length > 0 && this.matchingRows.every(this.isPicked)
  }

  isPicked({ _ID }: Row): boolean {
    return this.pickedKeys.has(_ID)
  }

  toggle({ _ID }: Row): void {
    if (!this.pickedKeys.delete(_ID)) this.pickedKeys.add(_ID)
  }

  /**
   * If true, picks exactly the rows that match the search, also those that aren't rendered yet. If false, picks none.
   */
  setAllPicked(isSelected: boolean): void {
    this.pickedKeys = new Set(isSelected ? this.matchingRows.map(({ _ID }) => _ID) : [])
  }
}
