import { defineComponent, h, inject, Teleport, useId, type InjectionKey, type Ref } from 'vue'

/** The element whose shadow root holds the markup. */
export const SHADOW_HOST: InjectionKey<Readonly<Ref<HTMLElement | null>>> = Symbol()

/**
 * Shows content of the app, such as a chart, within stored markup. The content is outside the shadow root and appears
 * through a slot. Therefore, the app's styles apply to it, and those of the markup don't.
 */
export const LightDomContent = defineComponent((_, { slots }) => {
  const host = inject(SHADOW_HOST)!
  const name = useId()
  return () => [h('slot', { name }), h(Teleport, { to: host.value }, h('div', { slot: name }, slots.default?.()))]
})
