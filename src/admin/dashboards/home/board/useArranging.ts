import type { SortableEvent } from 'sortablejs'
import { nextTick, ref, watchEffect, type Ref } from 'vue'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import type { BuilderController } from '../dashboards/BuilderController'

/** While a dashboard is edited, its components can be dragged by their heads, or moved by their buttons. */
export function useReordering(grid: Readonly<Ref<HTMLElement | null>>, builder: BuilderController) {
  const announcement = ref('')
  let nextNode: Node | null = null

  function onEnd({ item, from, oldIndex, newIndex }: SortableEvent) {
    // The drag is undone in the DOM, since Vue moves the boxes itself once their order has changed.
    from.insertBefore(item, nextNode)
    builder.moveComponent(oldIndex!, newIndex!)
  }

  async function sortabled(list: HTMLElement) {
    const { default: Sortable } = await import('sortablejs')
    const onChoose = ({ item }: SortableEvent) => (nextNode = item.nextSibling)
    // A finger that only scrolls must not pick a box up.
    const touch = { delay: 150, delayOnTouchOnly: true }
    return Sortable.create(list, { handle: '.grip, .card-header', animation: 120, ...touch, onChoose, onEnd })
  }

  watchEffect((onCleanUp) => {
    const sortable = builder.shownDashboard.editDash && grid.value && sortabled(grid.value)
    if (sortable) onCleanUp(async () => (await sortable).destroy())
  })

  async function moveByButton(position: number, offset: number, button: HTMLElement) {
    const count = builder.shownDashboard.placedComponents.length
    if (position + offset < 0 || position + offset >= count) return
    builder.moveComponent(position, position + offset)
    announcement.value = fill(LANG.NOW_AT_PLACE, { place: position + offset + 1, count })
    // An element that is moved loses the focus.
    await nextTick()
    button.focus()
  }

  return { announcement, moveByButton }
}
