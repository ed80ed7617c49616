import type { SortableEvent } from 'sortablejs'
import { nextTick, ref, watchEffect, type Ref } from 'vue'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import type { BuilderController } from '../dashboards/BuilderController'

/** While a dashboard is edited, its components can be dragged by their heads, or moved by their buttons. */
export function useArranging(grid: Readonly<Ref<HTMLElement | null>>, builder: BuilderController) {
  const announced = ref('')
  let follower: Node | null = null

  function onEnd({ item, from, oldIndex, newIndex }: SortableEvent) {
    // The drag is undone in the DOM, since Vue moves the boxes itself once their order has changed.
    from.insertBefore(item, follower)
    builder.move(oldIndex!, newIndex!)
  }

  async function sortabled(list: HTMLElement) {
    const { default: Sortable } = await import('sortablejs')
    const onChoose = ({ item }: SortableEvent) => (follower = item.nextSibling)
    // A finger that only scrolls must not pick a box up.
    const touch = { delay: 150, delayOnTouchOnly: true }
    return Sortable.create(list, { handle: '.grip, .card-header', animation: 120, ...touch, onChoose, onEnd })
  }

  watchEffect((onCleanUp) => {
    const made = builder.shown.editDash && grid.value && sortabled(grid.value)
    if (made) onCleanUp(async () => (await made).destroy())
  })

  async function moveByKey(place: number, by: number, button: HTMLElement) {
    const count = builder.shown.pieces.length
    if (place + by < 0 || place + by >= count) return
    builder.move(place, place + by)
    announced.value = fill(LANG.NOW_AT_PLACE, { place: place + by + 1, count })
    // An element that is moved loses the focus.
    await nextTick()
    button.focus()
  }

  return { announced, moveByKey }
}
