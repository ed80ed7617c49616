import type { ApiReply } from '@/common/http/reply'

/** Turns a request that fails into a refusal in these words. */
export const orSay = <Data>(message: string, request: Promise<ApiReply<Data>>): Promise<ApiReply<Data>> =>
  request.catch((error: unknown) => {
    console.error(error)
    return { status: 'error', message }
  })
