import { defineComponent, h, inject, Teleport, useId, type InjectionKey, type Ref } from 'vue'

/** The element whose shadow root contains the stored HTML. */
export const SHADOW_HOST: InjectionKey<Readonly<Ref<HTMLElement | null>>> = Symbol()

/**
 * Shows a part of the app, such as a chart, inside stored HTML. The slot only marks the place. The chart itself stays
 * outside the shadow root, so that the styles of the stored HTML don't apply to it.
 */
export const LightDomContent = defineComponent((_, { slots }) => {
  const host = inject(SHADOW_HOST)!
  const name = useId()
  return () => [h('slot', { name }), h(Teleport, { to: host.value }, h('div', { slot: name }, slots.default?.()))]
})
