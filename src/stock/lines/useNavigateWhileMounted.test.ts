import { expect, test } from 'vitest'
import { createApp, effectScope } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { useNavigateWhileMounted } from './useNavigateWhileMounted'

test.each([
  [false, '/receive'],
  [true, '/items'],
])('after a save, a person who has left the page (%s) is at %s', async (hasLeft, path) => {
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/:page', component: {} }] })
  await router.push('/items')
  const page = effectScope()
  const app = createApp({}).use(router)
  const next = app.runWithContext(() => page.run(useNavigateWhileMounted))!
  if (hasLeft) page.stop()
  await next('/receive')
  expect(router.currentRoute.value.path).toBe(path)
})
