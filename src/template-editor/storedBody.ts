import { BASE_RULES, WRAPPER } from '@/common/templates/template'

/** One style element, a blank, and the content in its wrapper. A body that gets its wrapper gets the base rules too. */
export function createStoredBody(css: string, html: string): string {
  const holder = Object.assign(document.createElement('template'), { innerHTML: html })
  const wrapper = holder.content.getElementById(WRAPPER)
  if (!wrapper) return `<style>${BASE_RULES}${css}</style> <div id="${WRAPPER}">${html}</div>`

  // A block that was dropped on the empty page lies beside the wrapper, where the rules for rows and cells miss it.
  while (wrapper.previousSibling) wrapper.prepend(wrapper.previousSibling)
  while (wrapper.nextSibling) wrapper.append(wrapper.nextSibling)
  return `<style>${css}</style> ${holder.innerHTML}`
}
