import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { Login } from '@/common/http/Login'
import { getReplyMessage, parseListReply, type ApiReply } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller, type Report } from '@/common/screen/Controller'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { settings } from '@/common/settings'
import { validateForm } from '@/common/ui/inputs/checks'
import type { Display } from '@/common/ui/messages'
import { givesSession, usesResidentApp, type Account } from '../AccountsController'
import type { SessionController } from '../SessionController'

/** The replies of a password reset carry these beside `status`. */
type Proof = ApiReply & { id?: number; hash?: string; token?: string }

const isAccepted = ({ role }: Pick<Account, 'role'>) => settings.APP_ROLES.includes(role)

/** Signing in without leaving the app: by password or OTP, and the ways to get a password. */
export class SignInController extends Controller {
  display: Display = {}
  item = { identity: '', password: '' }
  /** The step of getting a password, and the OTP as typed. */
  otp: { form?: 'check' | 'chpwd' | 'chpwd-ok' | 'fs-ok'; val: string } = { val: '' }
  chpwd = { pswd: '', cpswd: '' }
  /** An OTP for signing in was sent, and can be entered. */
  makeVisible = false
  /** The accounts to choose from, after a password or an OTP that opens several. */
  multipleFlats: Account[] = []
  myAccounts: Account[] = []
  private itemOtp: { id?: number } = {}
  private token = ''
  private proof: Proof = {}

  constructor(private readonly session: SessionController) {
    super()
  }

  clearView(): void {
    this.display = {}
    this.makeVisible = false
    this.multipleFlats = []
    this.myAccounts = []
    this.otp = { val: '' }
  }

  async login(account?: Account): Promise<void> {
    const { identity, password } = this.item
    if (!validateForm([[!identity || !password, LANG.ENTER_IDENTITY_AND_PASSWORD, identity ? 'password' : 'identity']]))
      return
    const request = () => Login.auth<ApiReply>({ ...this.item, action: 'Login', user_id: account?.user_id })
    const reply = await this.step(request, {
      isAccepted: (reply) => givesSession(reply) || reply.status === 'multipleLogin',
    })
    if (reply?.status !== 'multipleLogin') return this.enter(reply)
    this.multipleFlats = parseListReply<Account>(reply).rows.map((one) => ({
      ...one,
      flat_no: one.flat_no ?? one.name,
    }))
    this.show({ warning: getReplyMessage(reply) })
  }

  async sendOTP(): Promise<void> {
    const body = { identity: this.item.identity, app_roles: settings.APP_ROLES }
    const reply = await this.post<ApiReply<{ id: number }>>('generateotp', body, { successText: getReplyMessage })
    if (!reply) return
    this.itemOtp = reply.data ?? {}
    this.makeVisible = true
  }

  async resendOTP(): Promise<void> {
    await this.post('resendotp', this.otpForm, { successText: getReplyMessage })
  }

  async verifyOTP(): Promise<void> {
    const reply = await this.post<ApiReply<{ token: string }>>('validateotp', this.otpForm, {
      successText: getReplyMessage,
    })
    if (!reply) return
    this.makeVisible = false
    this.otp.val = ''
    await this.loadAccounts(reply.data?.token ?? '')
  }

  async loadAccounts(token: string): Promise<void> {
    this.token = token
    const reply = await this.step(() => DataService.getRequest(encodedPath`getmyaccounts?token=${token}`))
    if (!reply) return
    this.myAccounts = parseListReply<Account>(reply).rows.filter(isAccepted)
    const [first, second] = this.myAccounts
    if (!first) this.show({ error: fill(LANG.APP_IS_FOR_ROLES, { roles: settings.APP_ROLES.join(',') }) })
    else if (!second) await this.otpLogin(first)
  }

  async otpLogin(account: Account): Promise<void> {
    await this.enter(await this.post(encodedPath`logmein?token=${this.token}`, account, { isAccepted: givesSession }))
  }

  async otpCheck(): Promise<void> {
    this.advance('check', await this.post<Proof>('otpGen', { phone: this.item.identity }))
  }

  async otpVal(): Promise<void> {
    const { hash, id } = this.proof
    this.advance('chpwd', await this.post<Proof>('otpVal', { otp: this.otp.val, hash, id }))
  }

  async changePassword(): Promise<void> {
    const { pswd, cpswd } = this.chpwd
    const isSound = validateForm([
      [pswd.length < 5, LANG.PASSWORD_TOO_SHORT, 'pswd'],
      [pswd !== cpswd, LANG.PASSWORDS_DIFFER, 'cpswd'],
    ])
    if (!isSound) return
    const body = { id: this.proof.id, token: this.proof.token, password: pswd }
    this.advance('chpwd-ok', await this.post('chpwd', body, { failureText: LANG.PASSWORD_NOT_CHANGED }))
  }

  async fsLogin(): Promise<void> {
    this.advance('fs-ok', await this.post('firstLogin', { phone: this.item.identity }))
  }

  async sendTenantPassword(): Promise<void> {
    this.advance('fs-ok', await this.post('sendPasswordTenant', { identity: this.item.identity }))
  }

  private get otpForm() {
    return { identity: this.item.identity, app_roles: settings.APP_ROLES, otp: this.otp.val, id: this.itemOtp.id }
  }

  private advance(form: SignInController['otp']['form'], reply: Proof | undefined): void {
    if (!reply) return
    this.proof = reply
    this.otp = { form, val: '' }
  }

  private async enter(reply: ApiReply | undefined): Promise<void> {
    if (!reply) return
    const user = reply.data as SessionRecord
    if (!isAccepted(user)) await this.session.logout(0, fill(LANG.APP_NOT_FOR_ROLE, { role: user.role }))
    else await this.session.continueAs(user, usesResidentApp(user) ? '#/resident/user-dashboard' : '#/dashboard')
  }

  private post<T extends ApiReply = ApiReply>(path: string, body: object, report?: Report<T>) {
    return this.step(() => DataService.postRequest<T>(path, body), report)
  }

  /** Answers nothing once the form was closed: who left it must not be signed in by a late answer. */
  private step<T extends ApiReply>(request: () => Promise<T>, report?: Report<T>): Promise<T | undefined> {
    this.display = {}
    return this.latestResult(
      'step',
      this.sendWrite('step', request, { successText: false, lostResponseText: '', place: this.show, ...report }),
    )
  }

  private show(display: Display): void {
    this.display = display
  }
}
