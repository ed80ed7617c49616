import { expect, test } from 'vitest'
import { answerDialog, demo, getTopmostDialogProps } from '@/common/testing/harness'
import { openScreen } from '@/admin/testing/openScreen'
import { TenantMgmtController } from './TenantMgmtController'

test('a tenant who moves out leaves the list, and is found among those who left that unit', async () => {
  const screen = await openScreen(TenantMgmtController)
  const { name, flat_no } = screen.allTenant.table.rows[0]!
  void screen.moveOutTenant({ name, flat_no })
  await answerDialog({ remarks: 'Left town', date: '2026-01-31' })
  expect(screen.allTenant.table.matchingRows.map((row) => row.flat_no)).not.toContain(flat_no)

  screen.tenantForm = { tower: 'A', unit: flat_no }
  await screen.changeView('moved-out')
  expect(demo.requests.at(-1)!.query).toMatchObject({ flat_no, history: 'true' })
  expect(screen.allTenant.table.rows.at(-1)).toMatchObject({ name, move_out: '2026-01-31' })
})

test.each([
  [{}, ['addupdate']],
  [undefined, []],
])('a sheet that replaces tenants, asked about and answered %j, sends %j', async (answer, actions) => {
  const screen = await openScreen(TenantMgmtController)
  void screen.importTenant()
  const submitted = answerDialog({ action: 'addupdate', file: new File(['x'], 'tenants.final.xlsx') })
  await expect.poll(() => getTopmostDialogProps()?.isDangerous).toBe(true)
  await answerDialog(answer)
  await submitted
  expect(demo.requests.filter(({ path }) => path === 'main/importTenant').map(({ body }) => body.action)).toEqual(
    actions,
  )
})
