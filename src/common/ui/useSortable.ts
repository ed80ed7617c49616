import Sortable, { type SortableEvent } from 'sortablejs'
import { watch } from 'vue'

/**
 * Lets the rows of some lists be dragged by their `.grip`. A drop moves no row: `dropped` changes the records, and Vue
 * draws them anew. Dragging needs a mouse or a finger, so offer buttons that do the same.
 */
export function useSortable(
  lists: () => (HTMLElement | null)[],
  dropped: (from: HTMLElement, index: number, to: HTMLElement, at: number) => void,
  optionsOf: (list: HTMLElement) => Sortable.Options = () => ({}),
): void {
  let follower: Node | null = null

  function onEnd({ item, clone, from, to, oldIndex, newIndex }: SortableEvent) {
    clone?.remove()
    from.insertBefore(item, follower)
    if (from !== to || oldIndex !== newIndex) dropped(from, oldIndex!, to, newIndex!)
  }

  const makeSortable = (list: HTMLElement) =>
    Sortable.create(list, {
      handle: '.grip',
      animation: 120,
      onChoose: ({ item }) => (follower = item.nextSibling),
      onEnd,
      ...optionsOf(list),
    })

  watch(
    lists,
    (drawn, _, onCleanUp) => {
      const sortables = drawn.flatMap((list) => (list ? makeSortable(list) : []))
      onCleanUp(() => sortables.forEach((sortable) => sortable.destroy()))
    },
    { flush: 'post' },
  )
}
