import { expect, test } from 'vitest'
import { setPageRequestSettings } from '@/common/http/request'
import { demo, signIn } from '@/common/testing/harness'
import { httpRequestInterceptor } from './httpRequestInterceptor'
import { LinkService } from './LinkService'

test('a link without an expiry date can be created, listed, updated and deleted', async () => {
  setPageRequestSettings(httpRequestInterceptor)
  signIn('admin')
  const loadLinks = async () => (await LinkService.getAllLink('GATE')).data!
  await LinkService.createLink({ service: 'GATE', type: 'REDIR', redir_url: '/', data: [], active: 1, valid_time: 20 })
  expect(demo.requests[0]).toMatchObject({ query: { id: '' }, body: { expire_at: null } })
  const [link] = await loadLinks()
  await LinkService.updateLink({ ...link!, valid_time: 5 })
  expect(await loadLinks()).toMatchObject([{ valid_time: 5 }])
  await LinkService.deleteLink(link!.id)
  expect(await loadLinks()).toEqual([])
})
