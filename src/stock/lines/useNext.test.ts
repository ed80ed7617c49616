import { expect, test } from 'vitest'
import { createApp, effectScope } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { useNextPage } from './useNext'

test.each([
  [false, '/receive'],
  [true, '/items'],
])('who has left before the save was over (%s) is then at %s', async (hasLeft, path) => {
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/:page', component: {} }] })
  await router.push('/items')
  const page = effectScope()
  const app = createApp({}).use(router)
  const next = app.runWithContext(() => page.run(useNextPage))!
  if (hasLeft) page.stop()
  await next('/receive')
  expect(router.currentRoute.value.path).toBe(path)
})
