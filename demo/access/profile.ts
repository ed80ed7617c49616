import { getSignedInName, type User } from '../accounts/people'
import { findById } from '../core/records'
import { refusal, success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { perSite } from '../core/perSite'
import { getFileUrl, storeFile } from '../files/routes'

/** Fields that only a user's own profile contains. The keys are user ids. */
const extraFields = perSite(() => new Map<number, AnyRecord>())

export const getProfile = (site: Site, user: User): AnyRecord => ({
  name: getSignedInName(user),
  email: user.email,
  alt_phone_no: null,
  notify_settings: '{"subscriptions":["BILL_GENERATED"]}',
  ...extraFields(site).get(user.id),
})

export function updateProfile(site: Site, user: User, form: AnyRecord) {
  user[user.role === 'tenant' ? 'alt_name' : 'name'] = form.name
  Object.assign(user, { email: form.email, phone_no: String(form.phoneNo ?? '') })
  extraFields(site).set(user.id, {
    alt_phone_no: form.altPhoneNo,
    notify_settings: JSON.stringify(form.notifySettings),
  })
  site.society.homeAway[user.id] = Number(form.homeAway)
  return success(undefined, 'Your profile has been updated.')
}

const changePassword: Handler = ({ user, body }) => {
  if (body.old_password !== user.password) return refusal('The current password is not correct.')
  if (!body.new_password) return refusal('The new password is missing.')
  user.password = body.new_password
  return success(undefined, 'Your password has been changed.')
}

const notificationSounds = perSite((): AnyRecord => ({
  complaint: { switch: 1 },
  notice: { switch: '1' },
  visitor: { switch: 0 },
}))

/** The address and other details of the societies. The keys are society ids. */
const detailsBySociety = perSite(() => new Map<number, AnyRecord>())

export function getSocietyDetails(site: Site, id: number): AnyRecord {
  if (!detailsBySociety(site).has(id))
    detailsBySociety(site).set(id, { Address: '14 Lake Road, Pune', data: '{"gstin":"27AAATL4821K1Z5"}' })
  return detailsBySociety(site).get(id)!
}

export const profileRoutes: Routes = {
  'POST main/v1/changePassword': changePassword,
  'POST main/v1/changetenantpassword': changePassword,
  'GET main/getNotificationSound': (_, site) => success(notificationSounds(site)),
  'POST main/setNotificationSound': ({ body }, site) => {
    notificationSounds(site)[body.type] = { switch: body.switch }
    return success(undefined, `The sound has been switched ${body.switch ? 'on' : 'off'}.`)
  },

  'POST main/addPhoto': async ({ user, body }, site) => {
    user.image_src = getFileUrl(await storeFile(site, body.file))
    return success(undefined, 'The photo has been saved.')
  },
  'POST main/addLogo': async ({ user, body }, site) => {
    const logo = getFileUrl(await storeFile(site, body.file))
    const society = getSocietyDetails(site, user.societyId)
    society.data = JSON.stringify({ ...JSON.parse(society.data), logo })
    return success(undefined, 'The logo has been saved.')
  },
  'PUT main/society/:id': ({ params, body: { name, Address, data } }, site) => {
    const society = findById(site.societies, params.id)
    if (!society) return refusal('There is no such society.')
    society.name = name
    const saved = Object.assign(getSocietyDetails(site, society.id), { Address, data })
    return success({ ...society, ...saved }, 'The details have been saved.')
  },
}
