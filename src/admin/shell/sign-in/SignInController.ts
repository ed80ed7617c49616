import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { Login } from '@/common/http/Login'
import { getReplyMessage, parseListReply, type ApiReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller, type SendOptions } from '@/common/screen/Controller'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { settings } from '@/common/settings'
import { validateForm } from '@/common/ui/inputs/checks'
import type { Display } from '@/common/ui/messages'
import { containsSession, usesResidentApp, type Account } from '../AccountsController'
import type { SessionController } from '../SessionController'

/** A reply during a password reset. The next request needs these fields. */
type ResetReply = ApiReply & { id?: number; hash?: string; token?: string }

const hasAllowedRole = ({ role }: Pick<Account, 'role'>) => settings.APP_ROLES.includes(role)

/**
 * Signs in another user in place of the current one. Also resets a password, or lets the service send the user a
 * password.
 */
export class SignInController extends Controller {
  display: Display = {}
  item = { identity: '', password: '' }
  /** The current step of a password reset, and the OTP that the person has typed. */
  otp: { form?: 'check' | 'chpwd' | 'chpwd-ok' | 'fs-ok'; val: string } = { val: '' }
  chpwd = { pswd: '', cpswd: '' }
  /** Whether an OTP for the sign-in was sent, so that its field is shown. */
  makeVisible = false
  /**
   * The accounts from which the person must choose. `multipleFlats` is set if a password fits several accounts, and
   * `myAccounts` after an OTP.
   */
  multipleFlats: Account[] = []
  myAccounts: Account[] = []
  private itemOtp: { id?: number } = {}
  private accountsToken = ''
  private lastResetReply: ResetReply = {}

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
    const reply = await this.sendStep(request, {
      isAccepted: (reply) => containsSession(reply) || reply.status === 'multipleLogin',
    })
    if (reply?.status !== 'multipleLogin') return this.openSession(reply)
    this.multipleFlats = parseListReply<Account>(reply).rows.map((one) => ({
      ...one,
      flat_no: one.flat_no ?? one.name,
    }))
    this.setDisplay({ warning: getReplyMessage(reply) })
  }

  async sendOTP(): Promise<void> {
    const body = { identity: this.item.identity, app_roles: settings.APP_ROLES }
    const reply = await this.postStep<ApiReply<{ id: number }>>('generateotp', body, { successText: getReplyMessage })
    if (!reply) return
    this.itemOtp = reply.data ?? {}
    this.makeVisible = true
  }

  async resendOTP(): Promise<void> {
    await this.postStep('resendotp', this.otpBody, { successText: getReplyMessage })
  }

  async verifyOTP(): Promise<void> {
    const reply = await this.postStep<ApiReply<{ token: string }>>('validateotp', this.otpBody, {
      successText: getReplyMessage,
    })
    if (!reply) return
    this.makeVisible = false
    this.otp.val = ''
    await this.loadAccounts(reply.data?.token ?? '')
  }

  async loadAccounts(token: string): Promise<void> {
    this.accountsToken = token
    const reply = await this.sendStep(() => DataService.getRequest(encodedPath`getmyaccounts?token=${token}`))
    if (!reply) return
    this.myAccounts = parseListReply<Account>(reply).rows.filter(hasAllowedRole)
    const [first, second] = this.myAccounts
    if (!first) this.setDisplay({ error: insertValues(LANG.APP_IS_FOR_ROLES, { roles: settings.APP_ROLES.join(',') }) })
    else if (!second) await this.otpLogin(first)
  }

  async otpLogin(account: Account): Promise<void> {
    await this.openSession(
      await this.postStep(encodedPath`logmein?token=${this.accountsToken}`, account, { isAccepted: containsSession }),
    )
  }

  async otpCheck(): Promise<void> {
    this.openResetStepIfAccepted('check', await this.postStep<ResetReply>('otpGen', { phone: this.item.identity }))
  }

  async otpVal(): Promise<void> {
    const { hash, id } = this.lastResetReply
    this.openResetStepIfAccepted('chpwd', await this.postStep<ResetReply>('otpVal', { otp: this.otp.val, hash, id }))
  }

  async changePassword(): Promise<void> {
    const { pswd, cpswd } = this.chpwd
    const isValid = validateForm([
      [pswd.length < 5, LANG.PASSWORD_TOO_SHORT, 'pswd'],
      [pswd !== cpswd, LANG.PASSWORDS_DIFFER, 'cpswd'],
    ])
    if (!isValid) return
    const body = { id: this.lastResetReply.id, token: this.lastResetReply.token, password: pswd }
    this.openResetStepIfAccepted(
      'chpwd-ok',
      await this.postStep('chpwd', body, { failureText: LANG.PASSWORD_NOT_CHANGED }),
    )
  }

  async fsLogin(): Promise<void> {
    this.openResetStepIfAccepted('fs-ok', await this.postStep('firstLogin', { phone: this.item.identity }))
  }

  async sendTenantPassword(): Promise<void> {
    this.openResetStepIfAccepted('fs-ok', await this.postStep('sendPasswordTenant', { identity: this.item.identity }))
  }

  private get otpBody() {
    return { identity: this.item.identity, app_roles: settings.APP_ROLES, otp: this.otp.val, id: this.itemOtp.id }
  }

  private openResetStepIfAccepted(form: SignInController['otp']['form'], reply: ResetReply | undefined): void {
    if (!reply) return
    this.lastResetReply = reply
    this.otp = { form, val: '' }
  }

  private async openSession(reply: ApiReply | undefined): Promise<void> {
    if (!reply) return
    const user = reply.data as SessionRecord
    if (!hasAllowedRole(user)) await this.session.logout(0, insertValues(LANG.APP_NOT_FOR_ROLE, { role: user.role }))
    else await this.session.switchSession(user, usesResidentApp(user) ? '#/resident/user-dashboard' : '#/dashboard')
  }

  private postStep<T extends ApiReply = ApiReply>(path: string, body: object, sendOptions?: SendOptions<T>) {
    return this.sendStep(() => DataService.postRequest<T>(path, body), sendOptions)
  }

  /** Returns undefined if the form was closed meanwhile, because a late reply must not sign the person in. */
  private sendStep<T extends ApiReply>(
    request: () => Promise<T>,
    sendOptions?: SendOptions<T>,
  ): Promise<T | undefined> {
    this.display = {}
    return this.getResultIfLatest(
      'step',
      this.sendWrite('step', request, {
        successText: false,
        lostResponseText: '',
        place: this.setDisplay,
        ...sendOptions,
      }),
    )
  }

  private setDisplay(display: Display): void {
    this.display = display
  }
}
