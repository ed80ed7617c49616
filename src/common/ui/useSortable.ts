import Sortable, { type SortableEvent } from 'sortablejs'
import { watch } from 'vue'

/**
 * Lets the person drag the rows of some lists by their `.grip`. A drop doesn't move the row itself: `onDrop` must
 * change the records, and Vue then renders the new order. Also offer buttons for this, because dragging needs a mouse
 * or a finger.
 */
export function useSortable(
  getLists: () => (HTMLElement | null)[],
  onDrop: (fromList: HTMLElement, fromIndex: number, toList: HTMLElement, toIndex: number) => void,
  getOptions: (list: HTMLElement) => Sortable.Options = () => ({}),
): void {
  let nextSibling: Node | null = null

  function onEnd({ item, clone, from, to, oldIndex, newIndex }: SortableEvent) {
    clone?.remove()
    from.insertBefore(item, nextSibling)
    if (from !== to || oldIndex !== newIndex) onDrop(from, oldIndex!, to, newIndex!)
  }

  const createSortable = (list: HTMLElement) =>
    Sortable.create(list, {
      handle: '.grip',
      animation: 120,
      onChoose: ({ item }) => (nextSibling = item.nextSibling),
      onEnd,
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
