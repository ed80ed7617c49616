import type { SortableEvent } from 'sortablejs'
import { nextTick, ref, watchEffect, type Ref } from 'vue'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import type { BuilderController } from '../dashboards/BuilderController'

/**
 * While a dashboard is being edited, its components can be reordered by dragging their headers or with their buttons.
 */
export function useReordering(grid: Readonly<Ref<HTMLElement | null>>, builder: BuilderController) {
  const announcement = ref('')
  let originalNextNode: Node | null = null

  function onEnd({ item, from, oldIndex, newIndex }: SortableEvent) {
    // Puts the element back where it was, because Vue moves it when the order of the components changes.
    from.insertBefore(item, originalNextNode)
    builder.moveComponent(oldIndex!, newIndex!)
  }

  async function sortabled(list: HTMLElement) {
    const { default: Sortable } = await import('sortablejs')
    const onChoose = ({ item }: SortableEvent) => (originalNextNode = item.nextSibling)
    // On a touch screen, dragging starts after a short delay, so that scrolling doesn't move a component.
    const touch = { delay: 150, delayOnTouchOnly: true }
    return Sortable.create(list, { handle: '.grip, .card-header', animation: 120, ...touch, onChoose, onEnd })
  }

  watchEffect((onCleanUp) => {
    const sortable = builder.dashboardViewer.editDash && grid.value && sortabled(grid.value)
    if (sortable) onCleanUp(async () => (await sortable).destroy())
  })

  async function moveByButton(position: number, offset: number, button: HTMLElement) {
    const count = builder.dashboardViewer.placedComponents.length
    if (position + offset < 0 || position + offset >= count) return
    builder.moveComponent(position, position + offset)
    announcement.value = insertValues(LANG.NOW_AT_PLACE, { place: position + offset + 1, count })
    // The button loses the focus when its component is moved in the DOM.
    await nextTick()
    button.focus()
  }

  return { announcement, moveByButton }
}
