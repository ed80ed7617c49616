import { getSMSCharCount } from '@/admin/communication/messages/campaigns/smsParts'
import { applyFilters, LIST_FORMATS, type Filter } from '../core/crudHandlers'
import { findById, contains, isDayBetween } from '../core/records'
import {
  acknowledge,
  pagedReply,
  textReply,
  refusal,
  success,
  type Handler,
  type AnyRecord,
  type Routes,
  type Site,
} from '../core/route'
import { dayFromToday, DAY, nextId, nthInCycle, timestamp, times } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'

type Channel = 'sms' | 'email'
type MessageEntry = AnyRecord & { id: number }

const SMS_QUOTA = 5000
const SAMPLE_MESSAGES = [
  ['Water supply', 'Water will be off tomorrow from 10:00 to 12:00.', 'CAMPAIGN'],
  ['Your bill', 'Your maintenance bill is ready. Please pay by the 10th.', 'BILL'],
  ['Fire drill', 'शनिवार को सुबह 11 बजे फायर ड्रिल होगी।', 'CAMPAIGN'],
  ['Complaint closed', 'Your complaint has been closed.', null],
] as const

/** Adds one entry for the campaign itself, and one for each recipient. */
function addCampaign(
  entries: MessageEntry[],
  campaign: AnyRecord,
  contacts: [user: number | null, contact: string][],
): void {
  const campaignEntry = { ...campaign, id: nextId(entries), ref_id: 0 }
  const dump = campaign.status === 'FAILED' ? 'The carrier did not answer.' : '{"carrier":"accepted"}'
  const recipientEntries = contacts.map(([user_id, to], n) => ({
    ...campaignEntry,
    id: campaignEntry.id + n + 1,
    ref_id: campaignEntry.id,
    user_id,
    to,
    dump,
  }))
  entries.unshift(campaignEntry, ...recipientEntries)
}

function createSampleEntries(channel: Channel, site: Site): MessageEntry[] {
  const entries: MessageEntry[] = []
  const users = site.users.filter(({ id, societyId }) => id >= 103 && societyId === site.societyId)
  times(24, (n) => {
    const [subject, message, tag] = nthInCycle(SAMPLE_MESSAGES, n)
    const status = nthInCycle(['DELIVERED', 'SENT', 'DELIVERED', 'FAILED', 'INIT'], n)
    const campaign = { message, tag, status, created_at: timestamp((n - 24) * 1.3 * DAY), file_urls: '', data: null }
    const recipients = users.slice(n % 4, (n % 4) + 5)
    const contacts = recipients.map((user): [number, string] => [
      user.id,
      channel === 'sms' ? user.phone_no : user.email,
    ])
    addCampaign(entries, channel === 'sms' ? campaign : { ...campaign, subject }, contacts)
  })
  return entries
}

const messageHistory = perSite((site) => ({
  sms: createSampleEntries('sms', site),
  email: createSampleEntries('email', site),
  used: 1240,
}))

const MESSAGE_FILTERS: Record<string, Filter<MessageEntry>> = {
  ref_id: 'ref_id',
  status: 'status',
  user_id: 'user_id',
  tag_like: ({ tag }, text) => Boolean(tag?.includes(text.toUpperCase())),
  keyword: ({ subject = '', message }, text) => contains(`${subject} ${message}`, text),
}

const createSendHandler =
  (channel: Channel): Handler =>
  ({ body }, site) => {
    const contacts = Object.entries<string>(body.numbers ?? body.email_ids ?? {})
    const store = messageHistory(site)
    const cost = channel === 'sms' ? contacts.length * getSMSCharCount(body.message).msgCount : 0
    if (store.used + cost > SMS_QUOTA) return refusal('The SMS quota is used up.')
    store.used += cost
    const { subject, message } = body
    const file_urls = JSON.stringify(body.file_urls)
    addCampaign(
      store[channel],
      { subject, message, file_urls, tag: 'CAMPAIGN', status: 'INIT', created_at: timestamp() },
      contacts.map(([key, contact]) => [body.isset_user_id ? parseInt(key) : null, contact]),
    )
    return success(undefined, 'The campaign is on its way.')
  }

const createChannelRoutes = (channel: Channel): Routes => ({
  [`POST message/v1/send${channel}`]: createSendHandler(channel),
  [`GET message/v1/get${channel}s`]: (call, site) =>
    LIST_FORMATS.envelope(applyFilters(messageHistory(site)[channel], MESSAGE_FILTERS, call, site), call),
  [`GET message/v1/${channel}/keyword/:keyword`]: (call, site) => {
    const entries = applyFilters(messageHistory(site)[channel], MESSAGE_FILTERS, call, site).filter(
      ({ ref_id }) => call.query.user_id || !ref_id,
    )
    return { objects: pagedReply(entries, call).data, count: entries.length }
  },
  [`GET message/v1/${channel}/servicestatus`]: (_, site) => {
    const campaigns = messageHistory(site)[channel].filter(({ ref_id }) => !ref_id)
    const countWithStatus = (statusName: string) =>
      String(campaigns.filter(({ status }) => status === statusName).length)
    return success(
      ['DELIVERED', 'SENT', 'INIT', 'FAILED'].map((status) => ({ status, count: countWithStatus(status) })),
    )
  },
})

const listInPeriod =
  (createRows: () => AnyRecord[], field: string): Handler =>
  ({ params }) =>
    success(createRows().filter((row) => isDayBetween(row[field], params.from, params.to)))

export const campaignRoutes: Routes = {
  ...createChannelRoutes('sms'),
  ...createChannelRoutes('email'),
  'POST main/sendSMSMessage': acknowledge('The SMS has been sent.'),
  'GET message/v1/getcustomerconfiguration/:id': (_, site) =>
    success({ max_conf: JSON.stringify({ SMS: String(SMS_QUOTA) }), sms_count: String(messageHistory(site).used) }),
  'GET message/v1/email/preview': ({ query }, site) => {
    const entry = findById(messageHistory(site).email, query.id)
    return entry
      ? textReply(`<div>${entry.message}</div><p>The management office</p>`)
      : refusal('There is no such e-mail.')
  },
  'GET message/v1/getsmsstatus/:id': ({ params }, site) => {
    const entry = findById(messageHistory(site).sms, params.id)
    if (entry && entry.status !== 'FAILED') entry.status = 'DELIVERED'
    return entry ? success({ status: entry.status }) : refusal('There is no such SMS.')
  },
  'GET message/v1/getusedsms/:id/:from/:to': listInPeriod(
    () => times(40, (n) => ({ date: dayFromToday(-n), count: 12 + ((n * 7) % 40) })),
    'date',
  ),
  'GET message/v1/getsmsrechargehistory/:id/:from/:to': listInPeriod(
    () => times(5, (n) => ({ created_at: timestamp(-(3 + n * 30) * DAY), recharge_count: '1000' })),
    'created_at',
  ),
}
