// Heavy for a first screen: import it lazily, or use `SafeMarkup`.
import DOMPurify from 'dompurify'

DOMPurify.addHook('afterSanitizeAttributes', (node) => {
  // Drawings and image maps have links too.
  if (!['a', 'area'].includes(node.localName)) return
  node.setAttribute('target', '_blank')
  node.setAttribute('rel', 'nofollow')
})

/** Markup from a service, without anything that could run, restyle the page or ask for input. */
export const safeMarkup = (markup: string) =>
  DOMPurify.sanitize(markup, {
    FORBID_TAGS: ['style', 'form', 'input', 'textarea', 'select', 'button'],
    // A named element becomes a property of the window, where it would pass for a setting.
    FORBID_ATTR: ['id', 'name'],
  })
