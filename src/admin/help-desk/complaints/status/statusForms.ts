import type { Complaint } from '@/common/complaints/complaintRecord'
import { severities } from '@/common/complaints/wording'
import { getStatusLabel } from '@/common/complaints/statuses'
import { getYMD } from '@/common/format/calendarDays'
import { LANG } from '@/common/language/texts'
import { toast } from '@/common/toast'
import { openPrompt, type Fields } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { cStatuses } from './statusRemarks'
import { toNonZeroNumber, type ComplaintEdits } from './updatedRecord'

const toStatusChoices = (statuses: string[]) =>
  [...new Set(statuses)].map((value) => ({ value, label: getStatusLabel(value) }))

const createUpdateFields = (complaint: Complaint, getNextStatuses: () => string[]): Fields => ({
  stat: {
    type: 'choice',
    label: LANG.STATUS,
    // A getter, because a colleague may change the status while the form is open.
    get initialValue() {
      return complaint.status
    },
    choices: () => toStatusChoices([complaint.status, ...getNextStatuses()]),
  },
  predefined: {
    type: 'choice',
    label: LANG.SELECT_REMARKS,
    choices: () => cStatuses.rows.map(({ remarks }) => ({ value: remarks, label: remarks })),
    isVisible: () => cStatuses.rows.length,
  },
  remarks: {
    type: 'lines',
    label: LANG.REMARKS,
    initialValue: complaint.remarks ?? '',
    isVisible: (form) => !form.predefined,
  },
  amount: {
    type: 'amount',
    label: LANG.COMPLAINT_CHARGES,
    initialValue: toNonZeroNumber(complaint.amount),
    min: 0,
  },
  spent_time: {
    type: 'number',
    label: LANG.SPENT_TIME_HOURS,
    initialValue: toNonZeroNumber(complaint.spent_time),
    min: 0,
  },
  schedule_date: { type: 'date', label: LANG.SCHEDULE_DATE, initialValue: getYMD(complaint.schedule_date) },
  severity: { type: 'choice', label: LANG.SEVERITY, initialValue: complaint.severity ?? '', choices: severities },
  description: { type: 'lines', label: LANG.DESCRIPTION, initialValue: complaint.description ?? '' },
})

const applyPredefinedRemark = ({ predefined, ...edits }: ComplaintEdits & { predefined?: string }): ComplaintEdits =>
  predefined ? { ...edits, remarks: predefined } : edits

const getChangedAnswers = (fields: Fields, answers: Record<string, unknown>): ComplaintEdits =>
  Object.fromEntries(
    Object.entries(answers).filter(([name, answer]) => (answer || '') !== (fields[name]!.initialValue || '')),
  )

export async function openUpdateDialog(
  complaint: Complaint,
  getNextStatuses: () => string[],
  save: (edits: ComplaintEdits) => Promise<boolean>,
): Promise<void> {
  const fields = createUpdateFields(complaint, getNextStatuses)
  await openDialog(() => import('./UpdateDialog.vue'), {
    complaint,
    fields,
    async onSave(answers: Record<string, unknown>) {
      const changes = getChangedAnswers(fields, answers)
      if (Object.keys(changes).length) return save(applyPredefinedRemark(changes))
      toast('info', LANG.MSG_NO_CNG)
      return false
    },
  })
}

export async function openResolveDialog(
  { com_no, staff_remarks }: Complaint,
  save: (edits: ComplaintEdits) => Promise<boolean>,
): Promise<void> {
  await openPrompt({
    heading: `${LANG.MARK_AS_RESOLVED}: ${com_no}`,
    fields: { staff_remarks: { type: 'lines', label: LANG.FEEDBACK, initialValue: staff_remarks ?? '' } },
    okLabel: LANG.MARK_AS_RESOLVED,
    onSave: (edits) => save({ ...edits, stat: 'Resolved' }),
  })
}

export async function openOtpDialog(
  { com_no }: Complaint,
  save: (otp: string, force: boolean) => Promise<boolean>,
): Promise<void> {
  await openPrompt({
    heading: `${LANG.CLOSE_WITH_OTP}: ${com_no}`,
    fields: {
      otp: { type: 'text', label: LANG.ENTER_OTP },
      force: { type: 'checkbox', label: LANG.CLOSE_WITHOUT_OTP },
    },
    okLabel: LANG.CLOSE,
    onSave: ({ otp, force }) => save(otp.trim(), force),
  })
}
