import { BASE_STYLES, CONTENT_ELEMENT_ID } from '@/common/templates/template'

/**
 * Returns the template as it is saved: the styles, then the element that contains the content. If this element is
 * missing in `html`, it is added together with the base styles.
 */
export function joinCssAndHtml(css: string, html: string): string {
  const templateElement = Object.assign(document.createElement('template'), { innerHTML: html })
  const wrapper = templateElement.content.getElementById(CONTENT_ELEMENT_ID)
  if (!wrapper) return `<style>${BASE_STYLES}${css}</style> <div id="${CONTENT_ELEMENT_ID}">${html}</div>`

  // Content outside the wrapper is moved inside, because the styles for rows and cells only apply there.
  while (wrapper.previousSibling) wrapper.prepend(wrapper.previousSibling)
  while (wrapper.nextSibling) wrapper.append(wrapper.nextSibling)
  return `<style>${css}</style> ${templateElement.innerHTML}`
}
