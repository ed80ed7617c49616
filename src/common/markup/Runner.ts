import { computed, ref, type Ref } from 'vue'
import { assign, evaluate, type Context } from './evaluate'
import { parse } from './parse'
import type { Cause, Scope } from './Scope'
import { assertHarmless, toText } from './values'

const MOST_STEPS = 50_000
const LONGEST_MS = 3000
const PLACEHOLDER = /\{\{(.*?)\}\}/gs

const warned = new Set<string>()

export function warnOnce(source: string, problem: unknown): void {
  const warning = `Stored markup, at "${source}": ${problem instanceof Error ? problem.message : problem}`
  if (!warned.has(warning)) console.warn(warning)
  warned.add(warning)
}

export const hasPlaceholder = (text: string) => text.includes('{{')

/** Runs the expressions of one piece of markup. One that fails gives nothing, and the rest is still drawn. */
export class Runner {
  readonly isStopped = ref(false)
  private steps = 0
  private spentMs = 0
  private readonly lists = new WeakMap<Scope, Map<string, Readonly<Ref<unknown>>>>()

  /**
   * Counts a step, and answers whether the piece may go on. A production Vue does not stop markup that redraws
   * endlessly.
   */
  step(): boolean {
    if (this.steps++ === 0) afterTask(() => (this.steps = this.spentMs = 0))
    if (!this.isStopped.value && (this.steps > MOST_STEPS || this.spentMs > LONGEST_MS)) {
      this.isStopped.value = true
      warnOnce('the whole', 'It takes too long, and was stopped.')
    }
    return !this.isStopped.value
  }

  read(source: string, scope: Scope): unknown {
    return this.attempt(source, { scope, cause: 'drawing' }, (context) => evaluate(parse(source), context))
  }

  /** Read anew only when what it names changes. Else `[{ … }]` would bring other items, and so new rows, each time. */
  list(source: string, scope: Scope): unknown {
    const lists = this.lists.get(scope) ?? new Map<string, Readonly<Ref<unknown>>>()
    // The inner `ref` makes the items reactive, so that what is assigned to one shows.
    const list = lists.get(source) ?? computed(() => ref(this.read(source, scope)).value)
    this.lists.set(scope, lists.set(source, list))
    return list.value
  }

  act(source: string, scope: Scope, cause: Cause): void {
    this.attempt(source, { scope, cause }, (context) => evaluate(parse(source), context))
  }

  assign(target: string, value: unknown, scope: Scope): void {
    this.attempt(target, { scope, cause: 'press' }, (context) => assign(parse(target), assertHarmless(value), context))
  }

  /** The text with the value of each `{{ }}` in its place. */
  fill(text: string, scope: Scope, encode = (value: string) => value): string {
    return text.replace(PLACEHOLDER, (_, source: string) => encode(toText(this.read(source, scope))))
  }

  private attempt(source: string, context: Context, work: (context: Context) => unknown): unknown {
    if (!this.step()) return undefined
    const begun = performance.now()
    const onUnknownFilter = (name: string) => warnOnce(source, `There is no filter "${name}".`)
    try {
      return work({ ...context, onUnknownFilter })
    } catch (problem) {
      warnOnce(source, problem)
    } finally {
      // What a person has pressed may wait for them, as a print does.
      if (context.cause !== 'press') this.spentMs += performance.now() - begun
    }
  }
}

/** Uses a message, not a timer: a hidden tab delays timers, and the steps of many tasks would add up meanwhile. */
function afterTask(run: () => void): void {
  const { port1, port2 } = new MessageChannel()
  port1.onmessage = () => {
    port1.close()
    run()
  }
  port2.postMessage(null)
}
