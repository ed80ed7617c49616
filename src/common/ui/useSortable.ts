import Sortable, { type SortableEvent } from 'sortablejs'
import { watch } from 'vue'

/**
 * Lets the person drag the rows of the lists by their `.grip`. `onDrop` must then move the record, so that Vue renders
 * the new order. Also offer buttons to move a row, because dragging needs a mouse or a finger.
 */
export function useSortable(
  getLists: () => (HTMLElement | null)[],
  onDrop: (fromList: HTMLElement, fromIndex: number, toList: HTMLElement, toIndex: number) => void,
  getOptions: (list: HTMLElement) => Sortable.Options = () => ({}),
): void {
  let originalNextSibling: Node | null = null

  function moveBackAndReportDrop({ item, clone, from, to, oldIndex, newIndex }: SortableEvent) {
    clone?.remove()
    // Puts the element back, because Vue would otherwise find it in the wrong place.
    from.insertBefore(item, originalNextSibling)
    if (from !== to || oldIndex !== newIndex) onDrop(from, oldIndex!, to, newIndex!)
  }

  const createSortable = (list: HTMLElement) =>
    Sortable.create(list, {
      handle: '.grip',
      animation: 120,
      onChoose: ({ item }) => (originalNextSibling = item.nextSibling),
      onEnd: moveBackAndReportDrop,
      ...getOptions(list),
    })

  watch(
    getLists,
    (elements, _, onCleanUp) => {
      const sortables = elements.flatMap((list) => (list ? createSortable(list) : []))
      onCleanUp(() => sortables.forEach((sortable) => sortable.destroy()))
    },
    { flush: 'post' },
  )
}
