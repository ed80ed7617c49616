import Sortable, { type SortableEvent } from 'sortablejs'
import { onMounted, onUnmounted, type ShallowRef } from 'vue'
import type { List } from './FormBuilderController'

export type Area = List | 'palette'

/** Lets rows be dragged by their `.grip` from and to the `[data-area]` lists in `root`. The palette only gives. */
export function useDragging(
  root: Readonly<ShallowRef<HTMLElement | null>>,
  dropped: (from: Area, index: number, to: List, at: number) => void,
): void {
  let sortables: Sortable[] = []
  let follower: Node | null = null

  function onEnd({ item, clone, from, to, oldIndex, newIndex }: SortableEvent) {
    // The rows are Vue's, which moves them when the records have changed.
    clone?.remove()
    from.insertBefore(item, follower)
    if (from !== to || oldIndex !== newIndex)
      dropped(from.dataset.area as Area, oldIndex!, to.dataset.area as List, newIndex!)
  }

  function makeSortable(list: HTMLElement) {
    const isPalette = list.dataset.area === 'palette'
    return Sortable.create(list, {
      group: { name: 'fields', pull: isPalette ? 'clone' : true, put: !isPalette },
      sort: list.dataset.area === 'shown',
      handle: '.grip',
      animation: 120,
      onChoose: ({ item }) => (follower = item.nextSibling),
      onEnd,
    })
  }

  onMounted(() => (sortables = [...root.value!.querySelectorAll<HTMLElement>('[data-area]')].map(makeSortable)))
  onUnmounted(() => sortables.forEach((sortable) => sortable.destroy()))
}
