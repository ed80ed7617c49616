import { expect, test } from 'vitest'
import { SAMPLE_FORMATS } from '@/admin/billing/set-up/sampleFormats'
import { getPublishedFiles } from './published.ts'

test.each([
  ...SAMPLE_FORMATS.map(({ path }) => path),
  'static/shared/view/bill/bill-2.html',
  'static/shared/view/bill/invoice.html',
])('%s is published complete, without include comments', (address) => {
  const format = getPublishedFiles().get(`admin/${address}`)?.()
  expect(format).toContain('Billed to')
  expect(format).not.toContain('<!--')
})
