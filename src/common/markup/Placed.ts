import { defineComponent, h, inject, Teleport, useId, type InjectionKey, type Ref } from 'vue'

/** The element whose shadow root holds the markup. */
export const HOST: InjectionKey<Readonly<Ref<HTMLElement | null>>> = Symbol()

/**
 * Something of the app's own, such as a chart, in the midst of markup. It stands outside the shadow root and shows
 * through a slot, so that the app's styles reach it and the markup's do not.
 */
export const Placed = defineComponent((_, { slots }) => {
  const host = inject(HOST)!
  const name = useId()
  return () => [h('slot', { name }), h(Teleport, { to: host.value }, h('div', { slot: name }, slots.default?.()))]
})
