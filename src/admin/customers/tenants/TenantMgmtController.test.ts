import { expect, test } from 'vitest'
import { answerDialog, demo, getTopmostDialogProps } from '@/common/testing/harness'
import { openScreen } from '@/admin/testing/openScreen'
import { TenantMgmtController } from './TenantMgmtController'

test('a tenant who has moved out is listed only among the former tenants of the unit', async () => {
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
])(
  'importing a sheet that replaces tenants asks first. The answer %j leads to the requests %j',
  async (answer, actions) => {
    const screen = await openScreen(TenantMgmtController)
    void screen.importTenant()
    const submitted = answerDialog({ action: 'addupdate', file: new File(['x'], 'tenants.final.xlsx') })
    await expect.poll(() => getTopmostDialogProps()?.isDangerous).toBe(true)
    await answerDialog(answer)
    await submitted
    expect(demo.requests.filter(({ path }) => path === 'main/importTenant').map(({ body }) => body.action)).toEqual(
      actions,
    )
  },
)
