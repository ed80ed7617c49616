// Import this file dynamically, or use `SafeMarkup`. The library is large and would delay the first screen.
import DOMPurify from 'dompurify'

DOMPurify.addHook('afterSanitizeAttributes', (node) => {
  // All links open in a new window, including those in SVG drawings and image maps.
  if (!['a', 'area'].includes(node.localName)) return
  node.setAttribute('target', '_blank')
  node.setAttribute('rel', 'nofollow')
})

/** Removes everything that could run scripts, change the styles of the page or ask for input. */
export const sanitiseMarkup = (markup: string) =>
  DOMPurify.sanitize(markup, {
    FORBID_TAGS: ['style', 'form', 'input', 'textarea', 'select', 'button'],
    // An element with an `id` or `name` is also available as `window.<name>`, where it could replace a setting.
    FORBID_ATTR: ['id', 'name'],
  })
