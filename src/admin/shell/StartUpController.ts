import { ref, watch } from 'vue'
import { watchPendingRequests } from '@/common/http/request'
import { reportError } from '@/common/http/unexpected'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { confirmLeaving } from '@/common/ui/dialogs/backStack'
import type { LookUpsController } from './LookUpsController'
import type { NavigationController } from './NavigationController'
import type { RightsController } from './RightsController'

/** How long the start may take before the person is told. */
const PATIENCE = 10_000
/** How long the work of `afterFirstScreen` waits at most. */
const LONGEST_WAIT = 4000

/** Loads what every screen counts on: the rights, the look-ups, the configuration and the bill types. */
export class StartUpController extends Controller {
  /** The loads are over, or the person has chosen to go on without them. The frame starts no screen before that. */
  ready = false
  private isOverdue = false

  constructor(
    private readonly society: LookUpsController,
    private readonly rights: RightsController,
    private readonly navigation: NavigationController,
  ) {
    super()
  }

  get problem(): string | undefined {
    if (this.isPending('start')) return this.isOverdue ? LANG.START_IS_SLOW : undefined
    if (!this.rights.MOD) return LANG.RIGHTS_NOT_LOADED
    return this.society.isIncomplete ? LANG.SITE_DATA_NOT_LOADED : undefined
  }

  override start(): void {
    void this.load()
  }

  /** The screen on view began without what was missing, so it starts afresh. */
  async tryAgain(): Promise<void> {
    if (!(await confirmLeaving())) return
    this.navigation.broadcastEvent()
    await this.load()
  }

  /** One call that hangs should not keep a person from the screens that do without it. */
  goOn(): void {
    this.ready = true
  }

  /** Runs once, when the first screen's own calls are answered: a browser sends only six at a time. */
  afterFirstScreen(run: () => void): void {
    const pending = ref(0)
    const stopCounting = watchPendingRequests((count) => (pending.value = count))
    const isQuiet = () => this.ready && Boolean(this.navigation.modIconHead) && !pending.value
    // 'post' runs after the drawing, by when the screen has started and sent its requests.
    const stopWatching = watch(isQuiet, (quiet) => quiet && go(), { flush: 'post' })
    const stop = () => {
      stopCounting()
      stopWatching()
      this.cancelPending('rest')
    }
    const go = () => {
      stop()
      run()
    }
    this.runLater('rest', LONGEST_WAIT, go)
    this.onEnd(stop)
  }

  private async load(): Promise<void> {
    this.ready = this.isOverdue = false
    const { society, rights } = this
    const loads = [society.load(), society.getBillType(), society.initGlobalConstant(), rights.getAllPermisiion()]
    this.runLater('patience', PATIENCE, () => (this.isOverdue = true))
    if (
      await this.latestResult(
        'start',
        Promise.all(loads)
          .catch(reportError)
          .then(() => true),
      )
    )
      this.ready = true
  }
}
