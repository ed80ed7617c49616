import { UserFacingError } from '@/common/http/reply'
import { getErrorText } from '@/common/http/reportError'
import type { Trigger } from '@/common/markup/Scope'
import { Controller } from '@/common/screen/Controller'

/**
 * The maximum number of operations that stored HTML may call when it starts, and again after each press of a button.
 * Without a limit, faulty HTML could call them endlessly.
 */
const MAX_CALLS = 50

/** Tracks the operations that one component's HTML calls, so that only this component shows their failures. */
export class OperationTracker extends Controller {
  private pendingCount = 0
  private callCount = 0
  private failedCalls: { reason: string; operation: () => unknown }[] = []

  get hasPendingCalls(): boolean {
    return this.pendingCount > 0
  }

  get failureReason(): string {
    return [...new Set(this.failedCalls.map(({ reason }) => reason))].join('\n')
  }

  /**
   * Runs an operation that a component's HTML calls, and returns its result. A promise is not returned, but handled
   * here.
   */
  runAndTrackOperation(operation: () => unknown, trigger: Trigger = 'press'): unknown {
    if (++this.callCount > MAX_CALLS) throw new Error('It asks for too much at once.')
    // One press of a button can call several operations synchronously. The count is reset after the last of them.
    if (trigger === 'press') queueMicrotask(() => (this.callCount = 0))
    const result = operation()
    if (!(result instanceof Promise)) return result
    void this.trackPendingCall(result, operation)
  }

  retry(): void {
    for (const { operation } of this.failedCalls.splice(0)) this.runAndTrackOperation(operation)
  }

  private async trackPendingCall(promise: Promise<unknown>, operation: () => unknown): Promise<void> {
    this.failedCalls = []
    this.pendingCount++
    try {
      await promise
    } catch (error) {
      if (!(error instanceof UserFacingError)) console.error(error)
      this.failedCalls.push({ reason: getErrorText(error), operation })
    } finally {
      this.pendingCount--
    }
  }
}
