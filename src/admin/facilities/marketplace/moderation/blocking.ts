import { LANG } from '@/common/language/texts'
import { getSignedInUser } from '@/common/session/session'
import { openPrompt } from '@/common/ui/dialogs/ask'
import type { Market } from '../market'

/** 1 blocks, 0 unblocks. */
export type BlockValue = 0 | 1

/** Asks before an offer or a user is blocked or unblocked. `onSave` must send the body that it receives. */
export async function openBlockDialog(
  name: string,
  value: BlockValue,
  market: Market,
  onSave: (body: object) => unknown,
) {
  const action = value ? LANG.BLOCK : LANG.UNBLOCK
  await openPrompt({
    heading: `${action}: ${name}`,
    fields: { remark: { type: 'lines', label: LANG.REMARKS, isVisible: () => value } },
    okLabel: action,
    isDangerous: Boolean(value),
    onSave: ({ remark }) =>
      onSave({
        blockBy: { actor: 'ADMIN', user_id: getSignedInUser().id },
        value,
        remarks: value ? remark : '',
        societyUUID: market.society_uuid,
      }),
  })
}
