// The page builder, set up for our templates.
import grapesjs, { usePlugin, type Block, type Component, type Editor, type Plugin } from 'grapesjs'
import basicBlocks from 'grapesjs-blocks-basic'
import webPagePreset from 'grapesjs-preset-webpage'
import 'grapesjs/dist/css/grapes.min.css'
import { Redo2, Save, Undo2 } from 'lucide'
import { uploadPicture } from '@/common/files/publicUpload'
import { toAbsoluteUrl } from '@/common/http/address'
import { reportError } from '@/common/http/unexpected'
import { LANG } from '@/common/language/texts'
import { restrictPageSources, toEditorMarkup, toStoredMarkup } from '@/common/markup/editing'
import { WRAPPER } from '@/common/templates/template'
import { toast } from '@/common/toast'
import { createIcon, createOwnBlocks } from './blocks'
import './builder.css'
import { createStoredBody } from './storedBody'
import { STYLE_SECTORS } from './styleSectors'
import type { TemplateEditorController } from './TemplateEditorController'

/** Not the video and the map, which are frames of other hosts. */
const BASIC_BLOCKS = ['column1', 'column2', 'column3', 'column3-7', 'text', 'link', 'image']

/** Of a picture that was dropped onto the page. */
interface Place {
  componentView: { model: Component }
}

/** The two are built for an older kind of module, whose export a bundler may hand over wrapped. */
const unwrapped = (plugin: unknown) => ((plugin as { default?: unknown }).default ?? plugin) as Plugin

export function startBuilder(container: HTMLElement, page: TemplateEditorController): { save: () => void } {
  restrictPageSources(document)
  let uploads = 0
  const editor = grapesjs.init({
    container,
    height: '100%',
    components: toEditorMarkup(page.body),
    // Else it reports to its maker, and loads a font from another host.
    telemetry: false,
    cssIcons: '',
    showOffsets: true,
    // The page keeps the draft and warns of losing it.
    storageManager: false,
    noticeOnUnload: false,
    // Else each save adds rules of the builder's own, and drops those that only a printed bill uses.
    protectedCss: '',
    keepUnusedStyles: true,
    selectorManager: { componentFirst: true },
    styleManager: { sectors: STYLE_SECTORS as never },
    assetManager: { uploadFile: uploadPictures as never },
    blockManager: { appendOnClick: (block) => void fillBlock(appended(editor, block), block, page) },
    plugins: [
      ({ Blocks }) => createOwnBlocks().forEach((block) => Blocks.add(block.id, block)),
      usePlugin(unwrapped(basicBlocks), { blocks: BASIC_BLOCKS, stylePrefix: '' }),
      usePlugin(unwrapped(webPagePreset), { useCustomTheme: false }),
    ],
  })

  /** As in the other editors: many mail programs don't show a picture that is part of the text. */
  async function uploadPictures({ dataTransfer, target }: DragEvent, taken?: (reply: object) => void, place?: Place) {
    uploads++
    const files = [...(dataTransfer?.files ?? (target as HTMLInputElement).files ?? [])]
    // A file that was dropped into the frame belongs to that window, whose `File` isn't ours.
    const own = files.map((file) => new File([file], file.name, { type: file.type }))
    const addresses = await Promise.all(own.map((file) => uploadPicture(file).catch(reportError)))
    uploads--
    const data = addresses.flatMap((address) => (address ? toAbsoluteUrl(address) : []))
    if (data.length) editor.Assets.add(data)
    // One that was dropped onto the page stands there already.
    if (data.length) taken?.({ data })
    else place?.componentView.model.remove()
  }
  const save = () => {
    if (uploads) toast('info', LANG.PLEASE_WAIT_A_WHILE_UPLOADING_IMAGE)
    else void page.save(bodyOf(editor))
  }
  addButtons(editor, save)
  reachBlocksByKeyboard(editor)
  editor.on('block:drag:stop', (dropped, block) => void fillBlock(dropped, block, page))
  // What is pasted into the import dialog is as little trusted as a stored body.
  editor.on('parse:html:before', (parsing) => {
    if (editor.Modal.isOpen()) parsing.input = toEditorMarkup(parsing.input)
  })
  editor.onReady(() => {
    editor.Panels.getButton('views', 'open-blocks')?.set('active', true)
    editor.on('update', () => page.onBodyChange(() => bodyOf(editor)))
    // The text itself is taken once it is left.
    editor.on('component:input', page.markUnsaved)
  })
  return { save }
}

function addButtons(editor: Editor, save: () => void): void {
  const buttons = [
    ['save', Save, 'Click to Save !', save],
    ['undo', Undo2, 'Undo (CTRL/CMD + Z)', () => editor.UndoManager.undo()],
    ['redo', Redo2, 'Redo (CTRL/CMD + Y)', () => editor.UndoManager.redo()],
  ] as const
  for (const [id, icon, title, run] of buttons) {
    editor.Panels.removeButton('options', id)
    const attributes = { title, role: 'button', tabindex: 0 }
    editor.Panels.addButton('options', { id, label: createIcon(icon, 22), attributes, command: () => void run() })
  }
  editor.Keymaps.add('redo', '⌘+y, ctrl+y', 'core:redo', { prevent: true })
  // Else a press on the tab that is open leaves its panel blank.
  editor.Panels.getPanel('views')?.buttons.invoke('set', 'togglable', false)
  editor.getContainer()?.addEventListener('keydown', ({ key, target }) => {
    if (key === 'Enter' && target instanceof HTMLElement && target.role === 'button') target.click()
  })
}

/** Makes the blocks buttons that can take the focus, so that Enter presses them. */
function reachBlocksByKeyboard({ Blocks }: Editor): void {
  for (const block of Blocks.getAll().models)
    block.set('attributes', { ...block.get('attributes'), role: 'button', tabindex: 0 })
}

const wrapperIn = (editor: Editor): Component | undefined => editor.Components.getById(WRAPPER) ?? undefined

/** For those who cannot drag: a pressed block goes to the end of the page. */
const appended = (editor: Editor, block: Block) =>
  (wrapperIn(editor) ?? editor.getWrapper())?.append(block.getContent() as string)[0]

async function fillBlock(element: Component | undefined, block: Block, page: TemplateEditorController): Promise<void> {
  const placeholder = await page.chooseVariable(element?.getAttributes?.().data, block.getLabel())
  if (placeholder) element?.components(placeholder)
}

const bodyOf = (editor: Editor) =>
  createStoredBody(inCommonNames(editor.getCss() ?? ''), toStoredMarkup(editor.getWrapper()!.getInnerHTML()))

/**
 * The builder splits a property, such as `vertical-align` or `white-space`, into the parts that this browser has for it.
 * Other browsers and mail programs may know only the whole, as which the browser itself writes them.
 */
function inCommonNames(css: string): string {
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(css)
  return [...sheet.cssRules].map(({ cssText }) => cssText).join('\n')
}
