import type { ShallowRef } from 'vue'
import { useSortable } from '@/common/ui/useSortable'
import type { List } from './FormBuilderController'

export type Area = List | 'palette'

/** Lets rows be dragged from and to the `[data-area]` lists in `root`. The palette only gives. */
export function useDragging(
  root: Readonly<ShallowRef<HTMLElement | null>>,
  dropped: (from: Area, index: number, to: List, at: number) => void,
): void {
  useSortable(
    () => [...(root.value?.querySelectorAll<HTMLElement>('[data-area]') ?? [])],
    (from, index, to, at) => dropped(from.dataset.area as Area, index, to.dataset.area as List, at),
    ({ dataset: { area } }) => ({
      group: { name: 'fields', pull: area === 'palette' ? 'clone' : true, put: area !== 'palette' },
      sort: area === 'shown',
    }),
  )
}
