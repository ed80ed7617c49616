import { computed, ref, type Ref } from 'vue'
import { assign, evaluate, type Context } from './evaluate'
import { parseExpression } from './parseExpression'
import type { Trigger, Scope } from './Scope'
import { assertNoForbiddenNames, toText } from './values'

const MAX_STEPS = 50_000
const MAX_DURATION_MS = 3000
const PLACEHOLDER = /\{\{(.*?)\}\}/gs

const shownWarnings = new Set<string>()

export function logMarkupProblemOnce(source: string, problem: unknown): void {
  const warning = `Stored markup, at "${source}": ${problem instanceof Error ? problem.message : problem}`
  if (!shownWarnings.has(warning)) console.warn(warning)
  shownWarnings.add(warning)
}

export const hasPlaceholder = (text: string) => text.includes('{{')

/** Evaluates the expressions of one piece of stored HTML. If one fails, the rest is still shown. */
export class ExpressionEvaluator {
  readonly isStopped = ref(false)
  private steps = 0
  private spentMs = 0
  private readonly cachedLists = new WeakMap<Scope, Map<string, Readonly<Ref<unknown>>>>()

  /**
   * Counts a step, and returns whether the HTML may continue. Without this limit, stored HTML could render again and
   * again, because only a development build of Vue stops that.
   */
  countStepAndCheckLimits(): boolean {
    if (this.steps++ === 0) runInNextTask(() => (this.steps = this.spentMs = 0))
    if (!this.isStopped.value && (this.steps > MAX_STEPS || this.spentMs > MAX_DURATION_MS)) {
      this.isStopped.value = true
      logMarkupProblemOnce('the whole', 'It takes too long, and was stopped.')
    }
    return !this.isStopped.value
  }

  evaluateSafely(source: string, scope: Scope): unknown {
    return this.runSafely(source, { scope, trigger: 'drawing' }, (context) =>
      evaluate(parseExpression(source), context),
    )
  }

  /**
   * Evaluates a list again only if a value in its expression has changed. Otherwise, an expression such as `[{ … }]`
   * would return new items each time, and all rows would be created again.
   */
  getCachedList(source: string, scope: Scope): unknown {
    const scopeLists = this.cachedLists.get(scope) ?? new Map<string, Readonly<Ref<unknown>>>()
    // Stored HTML can change the items of the list. The inner `ref` makes them reactive, so that the page shows the
    // changes.
    const list = scopeLists.get(source) ?? computed(() => ref(this.evaluateSafely(source, scope)).value)
    this.cachedLists.set(scope, scopeLists.set(source, list))
    return list.value
  }

  runAction(source: string, scope: Scope, trigger: Trigger): void {
    this.runSafely(source, { scope, trigger }, (context) => evaluate(parseExpression(source), context))
  }

  assignValue(target: string, value: unknown, scope: Scope): void {
    this.runSafely(target, { scope, trigger: 'press' }, (context) =>
      assign(parseExpression(target), assertNoForbiddenNames(value), context),
    )
  }

  fillPlaceholders(text: string, scope: Scope, encode = (value: string) => value): string {
    return text.replace(PLACEHOLDER, (_, source: string) => encode(toText(this.evaluateSafely(source, scope))))
  }

  private runSafely(source: string, context: Context, evaluateIn: (context: Context) => unknown): unknown {
    if (!this.countStepAndCheckLimits()) return undefined
    const startedAt = performance.now()
    const onUnknownFilter = (name: string) => logMarkupProblemOnce(source, `There is no filter "${name}".`)
    try {
      return evaluateIn({ ...context, onUnknownFilter })
    } catch (problem) {
      logMarkupProblemOnce(source, problem)
    } finally {
      // After a click, the expression may wait for the person, for example while they print. This time does not count.
      if (context.trigger !== 'press') this.spentMs += performance.now() - startedAt
    }
  }
}

/**
 * Runs a function after the browser's current task. `ExpressionEvaluator` limits the steps in one task. A timer runs
 * late in a hidden tab, so the steps of many tasks would be added up, and harmless HTML could be stopped.
 */
function runInNextTask(run: () => void): void {
  const { port1, port2 } = new MessageChannel()
  port1.onmessage = () => {
    port1.close()
    run()
  }
  port2.postMessage(null)
}
