// Small aids for native controls. A view imports the one it needs: `v-debounce` is `vDebounce`.
import type { Directive } from 'vue'

/** `<input v-model.lazy="text" v-debounce="300">` takes the text after a pause in typing, and on leaving the field. */
export const vDebounce: Directive<HTMLInputElement, number | undefined> = {
  mounted(field, { value: delay }) {
    if (field.type === 'checkbox' || field.type === 'radio') return
    let pause: ReturnType<typeof setTimeout>
    field.addEventListener('change', () => clearTimeout(pause))
    field.addEventListener('input', () => {
      clearTimeout(pause)
      pause = setTimeout(() => field.isConnected && field.dispatchEvent(new Event('change')), delay || 1000)
    })
  },
}

/** The picture to show when an image does not load. */
export const vErrSrc: Directive<HTMLImageElement, string> = {
  mounted(image, { value: fallback }) {
    image.addEventListener('error', () => image.getAttribute('src') !== fallback && image.setAttribute('src', fallback))
  },
}

/** Enter moves on to the next field instead of sending the form: for long columns of amounts. */
export const vNextOnEnter: Directive<HTMLElement> = {
  mounted(element) {
    element.addEventListener('keydown', (event) => {
      if (event.key !== 'Enter') return
      event.preventDefault()
      const fields = [...document.querySelectorAll<HTMLElement>('input, select, textarea')]
      // A hidden or disabled field does not take the focus.
      for (const next of fields.slice(fields.indexOf(event.target as HTMLElement) + 1)) {
        next.focus()
        if (document.activeElement === next) return
      }
    })
  },
}
