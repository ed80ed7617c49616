import type { Query } from './address'
import type { ApiReply } from './reply'
import { request, type Method } from './request'

/** Sends requests to full URLs, for modules that build their addresses themselves. */
export const HttpApiService = {
  getRequest: <T = ApiReply>(url: string) => request<T>('GET', url),
  postRequest: <T = ApiReply>(url: string, body?: unknown) => request<T>('POST', url, { body }),
  postFormDataRequest: <T = ApiReply>(url: string, form: FormData) => request<T>('POST', url, { body: form }),
  putRequest: <T = ApiReply>(url: string, body?: unknown) => request<T>('PUT', url, { body }),
  deleteRequest: <T = ApiReply>(url: string, query?: Query) => request<T>('DELETE', url, { query }),
  request: <T = ApiReply>(method: Method, url: string, body?: unknown, headers?: Record<string, string>) =>
    request<T>(method, url, { body, headers }),
}
