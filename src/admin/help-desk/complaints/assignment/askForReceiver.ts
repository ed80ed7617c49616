import type { Complaint, StaffMember } from '@/common/complaints/complaintRecord'
import { LANG } from '@/common/language/texts'
import { toast } from '@/common/toast'
import { ask } from '@/common/ui/dialogs/ask'

/** Asks which of the staff is to have the complaints. */
export async function askForReceiver(
  complaints: readonly Complaint[],
  staff: StaffMember[],
  transfer: (staffId: number) => Promise<boolean>,
): Promise<void> {
  const choices = staff
    .filter(({ group_name, on_duty }) => group_name === 'groundstaff' && on_duty === 'EMPLOYED')
    .map(({ user_id, name }) => ({ value: user_id, label: name }))
  if (!choices.length) return toast('warning', LANG.NO_STAFF_OFFERED)
  await ask({
    heading: LANG.TRANSFER_COMPLAINT,
    lines: [complaints.map(({ com_no }) => com_no).join(', ')],
    fields: { staffId: { type: 'choice', label: LANG.STAFF, needed: LANG.PLEASE_SELECT_STAFF, choices } },
    ok: LANG.TRANSFER,
    save: ({ staffId }) => transfer(staffId!),
  })
}
