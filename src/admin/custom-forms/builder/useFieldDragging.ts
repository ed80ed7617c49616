import type { ShallowRef } from 'vue'
import { useSortable } from '@/common/ui/useSortable'
import type { ListName } from './FormBuilderController'

export type AreaName = ListName | 'palette'

/** Lets the person drag fields between the `[data-area]` lists in `root`. Nothing can be dropped on the palette. */
export function useFieldDragging(
  root: Readonly<ShallowRef<HTMLElement | null>>,
  onDrop: (from: AreaName, index: number, to: ListName, at: number) => void,
): void {
  useSortable(
    () => [...(root.value?.querySelectorAll<HTMLElement>('[data-area]') ?? [])],
    (from, index, to, at) => onDrop(from.dataset.area as AreaName, index, to.dataset.area as ListName, at),
    ({ dataset: { area } }) => ({
      group: { name: 'fields', pull: area === 'palette' ? 'clone' : true, put: area !== 'palette' },
      sort: area === 'shown',
    }),
  )
}
