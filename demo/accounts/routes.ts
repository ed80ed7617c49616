import { publicHandler, refusal, success, type Call, type Routes, type Site } from '../core/route'
import { perSite } from '../core/perSite'
import { DEMO_OTP, DEMO_PASSWORD, openSession, RIGHT_KEYS, getSocietyName, type User } from './people'

/** A request for an OTP, with the accounts that the OTP opens. Its id is its position in the list, counted from 1. */
interface OtpRequest {
  users: User[]
  /** Set when the OTP was verified. Later requests send this token as proof. */
  token?: string
}

const otpRequests = perSite((): OtpRequest[] => [])

const OTP_SENT = `OTP sent. On the demo site it is ${DEMO_OTP}.`
const UNKNOWN_CONTACT = refusal('We know nobody with this email or phone number.')
const WRONG_OTP = refusal('This OTP is not correct.')
const REQUEST_EXPIRED = refusal('This request has expired. Please ask for a new OTP.')

const findUsersByContact = (site: Site, identity: string) =>
  site.users.filter(({ email, phone_no }) => identity === email || identity === phone_no)

export function toAccount(user: User) {
  const { id, name, role, designation_name, flat_no } = user
  return { user_id: id, name, role, designation_name, flat_no, society_name: getSocietyName(user) }
}

const sendOtp = (site: Site, users: User[]) => otpRequests(site).push({ users })

function checkOtp(site: Site, { body }: Call): string | undefined {
  const request = otpRequests(site)[body.id - 1]
  if (request && body.otp == DEMO_OTP) return (request.token = `otp-proof-${body.id}`)
}

const getVerifiedUsers = (site: Site, token?: string) =>
  otpRequests(site).find((request) => token && request.token === token)?.users

export const accountRoutes: Routes = {
  'POST main/login': publicHandler(({ body }, site) => {
    const users = findUsersByContact(site, body.identity).filter(
      ({ id, password }) => password === body.password && (!body.user_id || id == body.user_id),
    )
    if (!users[0]) return refusal('The email, phone number or password is not correct.')
    if (!users[1]) return success(openSession(users[0]), 'You are signed in.')
    return { status: 'multipleLogin', message: 'Please choose an account.', data: users.map(toAccount) }
  }),
  'GET main/logout': publicHandler(({ user }) => {
    if (user) user.token = ''
    return success(undefined, 'You have been signed out.')
  }),
  'GET main/getUserProfileData': ({ user }) => success(openSession(user)),
  'GET main/rights/all': () => RIGHT_KEYS.map((key, n) => ({ id: n + 1, key })),

  'POST main/generateotp': publicHandler(({ body }, site) => {
    const users = findUsersByContact(site, body.identity).filter(({ role }) => body.app_roles?.includes(role))
    return users.length ? success({ id: sendOtp(site, users) }, OTP_SENT) : UNKNOWN_CONTACT
  }),
  'POST main/resendotp': publicHandler(({ body }, site) =>
    otpRequests(site)[body.id - 1] ? success(undefined, 'OTP sent again.') : REQUEST_EXPIRED,
  ),
  'POST main/validateotp': publicHandler((call, site) => {
    const token = checkOtp(site, call)
    return token ? success({ token }, 'OTP verified.') : WRONG_OTP
  }),
  'GET main/getmyaccounts': publicHandler(({ query }, site) => {
    const users = getVerifiedUsers(site, query.token)
    return users ? success(users.map(toAccount)) : REQUEST_EXPIRED
  }),
  'POST main/logmein': publicHandler(({ query, body }, site) => {
    const user = getVerifiedUsers(site, query.token)?.find(({ id }) => id == body.user_id)
    return user ? success(openSession(user), 'You are signed in.') : REQUEST_EXPIRED
  }),

  'POST main/otpGen': publicHandler(({ body }, site) => {
    const users = findUsersByContact(site, body.phone)
    return users.length
      ? { ...success(undefined, OTP_SENT), id: sendOtp(site, users), hash: 'demo-hash' }
      : UNKNOWN_CONTACT
  }),
  'POST main/otpVal': publicHandler((call, site) => {
    const token = checkOtp(site, call)
    return token ? { ...success(undefined, 'OTP verified.'), token, id: call.body.id } : WRONG_OTP
  }),
  'POST main/chpwd': publicHandler(({ body }, site) => {
    const users = getVerifiedUsers(site, body.token)
    users?.forEach((user) => (user.password = body.password))
    return users ? success(undefined, 'Your password is changed.') : REQUEST_EXPIRED
  }),
  'POST main/checkFirstLogin': publicHandler(({ body }, site) =>
    findUsersByContact(site, body.phone).length ? success() : UNKNOWN_CONTACT,
  ),
  'POST main/firstLogin': publicHandler(({ body }, site) =>
    findUsersByContact(site, body.phone).length ? createPasswordSentReply() : UNKNOWN_CONTACT,
  ),
  'POST main/sendPasswordTenant': publicHandler(({ body }, site) =>
    findUsersByContact(site, body.identity).length ? createPasswordSentReply() : UNKNOWN_CONTACT,
  ),
  'POST main/retpwd': publicHandler(({ body }, site) => {
    const users = findUsersByContact(site, body.email)
    if (!users.length) return UNKNOWN_CONTACT
    const flats = users.map((user) => user.flat_no ?? getSocietyName(user))
    return users.length > 1 && !body.flat ? success({ flats }, 'Please choose your unit.') : createPasswordSentReply()
  }),
}

const createPasswordSentReply = () => success(undefined, `Password sent. On the demo site it is "${DEMO_PASSWORD}".`)
