import type { Plugin } from 'vite'
import { englishTexts, readTable } from '../tables.ts'

const PLACE = '<div id="app"></div>'
/** A browser looks for it in the first kilobyte only. */
const CHARSET = '<meta charset="utf-8" />'

/**
 * What an app's page shows until its code has come: a turning ring, and the reason and "Try Again" when a script could
 * not be fetched. The page then also starts again by itself once the browser is back online.
 */
export function startNotice(): Plugin {
  return {
    name: 'start-notice',
    transformIndexHtml: {
      order: 'post',
      handler(html) {
        if (!html.includes(PLACE)) return html
        // Ahead of the scripts whose failure it listens for.
        return html.replace(CHARSET, `$&<style>${RING}</style><script>${failureScript()}</script>`)
      },
    },
  }
}

/** It stays hidden for a moment, since on a fast network it would only flash. */
const RING = `
#app:empty::before { content: ""; position: fixed; top: 40vh; left: calc(50% - 1rem); padding: 1rem;
border: 3px solid #899; border-right-color: #0000; border-radius: 50%;
animation: turn 1s linear infinite, show 1ms .3s backwards }
@keyframes turn { to { rotate: 1turn } }
@keyframes show { from { opacity: 0 } }
`

function failureScript(): string {
  const textsOf = ({ COULD_NOT_LOAD, TRY_AGAIN }: ReturnType<typeof readTable>) => [COULD_NOT_LOAD, TRY_AGAIN]
  const others = ['hi', 'km', 'vi', 'zh'].map((name) => [
    name,
    textsOf({ ...englishTexts(), ...readTable(name), ...readTable(`own/${name}`) }),
  ])
  const texts = { en: textsOf(englishTexts()), ...Object.fromEntries(others) }
  // Once the app is drawn it has replaced the notice, and tells of failures itself.
  return `{
    const texts = ${JSON.stringify(texts)}
    const tell = () => {
      const app = document.getElementById('app')
      if (!app || app.hasChildNodes()) return
      const [reason, again] = texts[localStorage.lang] || texts.en
      app.innerHTML = \`<div style="padding: 35vh 1rem; text-align: center; font: 1rem/2 system-ui">
        <p role="alert">\${reason}</p><button onclick="location.reload()">\${again}</button></div>\`
      const notice = app.firstChild
      addEventListener('online', () => notice.isConnected && location.reload())
    }
    addEventListener('error', ({ target }) => target.localName === 'script' && tell(), true)
    addEventListener('unhandledrejection', tell)
  }`.replace(/\n +/g, '\n')
}
