import { defineAsyncComponent, h, type Component } from 'vue'
import EmptyState from './EmptyState.vue'
import CouldNotLoad from './CouldNotLoad.vue'

/** A view whose code is fetched when it is first drawn. */
export const later = (loader: () => Promise<Component>) =>
  defineAsyncComponent({
    loader,
    loadingComponent: () => h(EmptyState, { loading: true }),
    errorComponent: () => h(CouldNotLoad),
  })
