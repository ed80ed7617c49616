// Helpers for the few HTML pages that the demo site itself serves.
import { Reply } from './route'

export const escapeHtml = (text: unknown) => String(text ?? '').replace(/[<>&"]/g, (char) => `&#${char.charCodeAt(0)};`)

export const htmlReply = (markup: string) => new Reply(200, markup, 'text/html; charset=utf-8')

export const htmlPage = (title: string, content: string) =>
  `<!doctype html><html lang="en"><title>${title}</title>
  <meta name="viewport" content="width=device-width, initial-scale=1"><link rel="icon" href="/icon.svg">
  ${content}`

/** A simple page with a heading and some content. It replaces a page that belongs to another program. */
export const placeholderPage = (heading: string, content: string) =>
  htmlPage(
    heading,
    `<body style="font: 1rem/1.5 system-ui; max-width: 28rem; margin: 4rem auto; padding: 1rem">
    <h1>${heading}</h1>${content}`,
  )
