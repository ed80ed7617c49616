import { ref, watch } from 'vue'
import { watchPendingRequests } from '@/common/http/request'
import { reportError } from '@/common/http/reportError'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { confirmLeaving } from '@/common/ui/dialogs/backStack'
import type { LookUpsController } from './LookUpsController'
import type { NavigationController } from './NavigationController'
import type { RightsController } from './RightsController'

/** After this time, the person sees a message that the start is slow. */
const SLOW_START_MS = 10_000
/** After this time, `runAfterFirstScreen` runs its task even if the first screen is still loading. */
const MAX_WAIT_MS = 4000

/** Loads the data that every screen needs: the rights, the look-up lists, the configuration and the bill types. */
export class StartUpController extends Controller {
  /** True once the start's requests have ended, or the person has chosen not to wait. Until then, no screen starts. */
  isReady = false
  private isSlow = false

  constructor(
    private readonly society: LookUpsController,
    private readonly rights: RightsController,
    private readonly navigation: NavigationController,
  ) {
    super()
  }

  get problemText(): string | undefined {
    if (this.isPending('start')) return this.isSlow ? LANG.START_IS_SLOW : undefined
    if (!this.rights.MOD) return LANG.RIGHTS_NOT_LOADED
    return this.society.isIncomplete ? LANG.SITE_DATA_NOT_LOADED : undefined
  }

  override start(): void {
    void this.loadStartData()
  }

  /** Loads everything again. The open screen is restarted, because it started without the missing data. */
  async retryStart(): Promise<void> {
    if (!(await confirmLeaving())) return
    const restartScreen = this.navigation.broadcastEvent
    restartScreen()
    await this.loadStartData()
  }

  /** Some screens don't need all of the data, so one slow request shouldn't block them. */
  continueAnyway(): void {
    this.isReady = true
  }

  /**
   * Runs `task` once, after the first screen has received its data. Otherwise, the task's requests would delay the
   * screen, because a browser sends only six requests at a time.
   */
  runAfterFirstScreen(task: () => void): void {
    const pendingCount = ref(0)
    const stopCountingRequests = watchPendingRequests((count) => (pendingCount.value = count))
    const isFirstScreenLoaded = () => this.isReady && Boolean(this.navigation.modIconHead) && !pendingCount.value
    // With 'post', this runs after rendering. By then, the screen has sent its requests.
    const stopWatchingFirstScreen = watch(isFirstScreenLoaded, (isLoaded) => isLoaded && runTask(), { flush: 'post' })
    const stopWaitingForFirstScreen = () => {
      stopCountingRequests()
      stopWatchingFirstScreen()
      this.cancelReadsAndTimers('first screen')
    }
    const runTask = () => {
      stopWaitingForFirstScreen()
      task()
    }
    this.runLater('first screen', MAX_WAIT_MS, runTask)
    this.onEnd(stopWaitingForFirstScreen)
  }

  private async loadStartData(): Promise<void> {
    this.isReady = this.isSlow = false
    const { society, rights } = this
    const requests = [society.load(), society.getBillType(), society.initGlobalConstant(), rights.getAllPermisiion()]
    this.runLater('slow start', SLOW_START_MS, () => (this.isSlow = true))
    if (
      await this.getResultIfLatest(
        'start',
        Promise.all(requests)
          .catch(reportError)
          .then(() => true),
      )
    )
      this.isReady = true
  }
}
