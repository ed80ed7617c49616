import type { Plugin } from 'vite'
import { readEnglishTexts, readTextTable } from '../tables.ts'

const APP_ELEMENT = '<div id="app"></div>'
/** Must stay in the first kilobyte of the page, because browsers look for it only there. */
const CHARSET_TAG = '<meta charset="utf-8" />'

/**
 * What a page shows until its app is drawn: a spinner, or a message with a "Try Again" button if a script could not be
 * loaded. In that case, the page also reloads by itself when the browser is online again.
 */
export function startNotice(): Plugin {
  return {
    name: 'start-notice',
    transformIndexHtml: {
      order: 'post',
      handler(html) {
        if (!html.includes(APP_ELEMENT)) return html
        // Before all other scripts, so that it notices if one of them can't be loaded.
        return html.replace(CHARSET_TAG, `$&<style>${SPINNER_STYLES}</style><script>${createFailureScript()}</script>`)
      },
    },
  }
}

/** The spinner appears after a short delay, because it would only flash on a fast network. */
const SPINNER_STYLES = `
#app:empty::before { content: ""; position: fixed; top: 40vh; left: calc(50% - 1rem); padding: 1rem;
border: 3px solid #899; border-right-color: #0000; border-radius: 50%;
animation: turn 1s linear infinite, show 1ms .3s backwards }
@keyframes turn { to { rotate: 1turn } }
@keyframes show { from { opacity: 0 } }
`

function createFailureScript(): string {
  const getNoticeTexts = ({ COULD_NOT_LOAD, TRY_AGAIN }: ReturnType<typeof readTextTable>) => [
    COULD_NOT_LOAD,
    TRY_AGAIN,
  ]
  const translatedTexts = ['hi', 'km', 'vi', 'zh'].map((name) => [
    name,
    getNoticeTexts({ ...readEnglishTexts(), ...readTextTable(name), ...readTextTable(`own/${name}`) }),
  ])
  const textsByLanguage = { en: getNoticeTexts(readEnglishTexts()), ...Object.fromEntries(translatedTexts) }
  // Does nothing once the app is drawn, because the app shows its own error messages.
  return `{
    const texts = ${JSON.stringify(textsByLanguage)}
    const showNotice = () => {
      const app = document.getElementById('app')
      if (!app || app.hasChildNodes()) return
      const [message, buttonText] = texts[localStorage.lang] || texts.en
      app.innerHTML = \`<div style="padding: 35vh 1rem; text-align: center; font: 1rem/2 system-ui">
        <p role="alert">\${message}</p><button onclick="location.reload()">\${buttonText}</button></div>\`
      const notice = app.firstChild
      addEventListener('online', () => notice.isConnected && location.reload())
    }
    addEventListener('error', ({ target }) => target.localName === 'script' && showNotice(), true)
    addEventListener('unhandledrejection', showNotice)
  }`.replace(/\n +/g, '\n')
}
