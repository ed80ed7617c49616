import { loadOrThrow } from '../http/currentVersion'
import { hasBecomeEmpty, getFailureReason, UserFacingError } from '../http/reply'
import { LoadedRecord } from './LoadedRecord'

/**
 * Data that a save replaces as a whole, such as settings or the members of a group. If the service suddenly returns
 * nothing where there was data before, that counts as a failure. Otherwise the next save would delete everything that
 * the person had not changed.
 */
export class WholeRecord<Reply, Value extends object> extends LoadedRecord<Reply, Value> {
  /** Reads the current version, so that a save can merge its changes into it. Throws if it can't be read. */
  async loadLatest(): Promise<Value> {
    const reply = await loadOrThrow(this.request())
    if (!this.isAccepted(reply)) throw new UserFacingError(getFailureReason(reply))
    return this.parseValue(reply)!
  }

  /**
   * Keeps the old value on screen until the new one is loaded. An empty reply counts as a failure if the old value
   * wasn't empty. So if a save has emptied the record, set `value` to the empty record before you call this.
   */
  override async reload(): Promise<void> {
    await (this.value ? this.startLoading() : this.load())
  }

  protected override isAccepted(reply: Reply): boolean {
    return super.isAccepted(reply) && !hasBecomeEmpty(this.parseValue(reply)!, this.value)
  }
}
