import { Refused } from '@/common/http/reply'
import { RequestFailed } from '@/common/http/request'

/** Calls `lost` when no reply came, also to a read before the write. What was refused would be refused again. */
export async function noteLoss<T>(request: Promise<T>, lost: () => void): Promise<T> {
  try {
    return await request
  } catch (error) {
    const cause = error instanceof Refused ? error.cause : error
    if (cause instanceof RequestFailed && cause.reason === 'unreachable') lost()
    throw error
  }
}
