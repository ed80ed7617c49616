// Configures the page builder for our templates.
import grapesjs, { usePlugin, type Block, type Component, type Editor, type Plugin } from 'grapesjs'
import basicBlocks from 'grapesjs-blocks-basic'
import webPagePreset from 'grapesjs-preset-webpage'
import 'grapesjs/dist/css/grapes.min.css'
import { Redo2, Save, Undo2 } from 'lucide'
import { uploadPicture } from '@/common/files/publicUpload'
import { toAbsoluteUrl } from '@/common/http/address'
import { reportError } from '@/common/http/reportError'
import { LANG } from '@/common/language/texts'
import { restrictPageSources, toEditorMarkup, toStoredMarkup } from '@/common/markup/editing'
import { CONTENT_ELEMENT_ID } from '@/common/templates/template'
import { toast } from '@/common/toast'
import { createIcon, createBillBlocks } from './blocks'
import './builder.css'
import { joinCssAndHtml } from './styledMarkup'
import { STYLE_SECTORS } from './styleSectors'
import type { TemplateEditorController } from './TemplateEditorController'

/** The video and map blocks are left out, because they show pages of other hosts in frames. */
const BASIC_BLOCKS = ['column1', 'column2', 'column3', 'column3-7', 'text', 'link', 'image']

interface DropTarget {
  componentView: { model: Component }
}

/** These plug-ins use an older module format. Depending on the bundler, the plug-in itself is in `default`. */
const getPlugin = (pluginModule: unknown) => ((pluginModule as { default?: unknown }).default ?? pluginModule) as Plugin

export function startBuilder(container: HTMLElement, controller: TemplateEditorController): { save: () => void } {
  restrictPageSources(document)
  let pendingUploads = 0
  const editor = grapesjs.init({
    container,
    height: '100%',
    components: toEditorMarkup(controller.body),
    // Without these two settings, the builder sends usage data to its maker and loads a font from another host.
    telemetry: false,
    cssIcons: '',
    showOffsets: true,
    // Our controller stores the draft and warns about unsaved changes, so the builder doesn't have to.
    storageManager: false,
    noticeOnUnload: false,
    // Without these two settings, each save adds CSS rules of the builder, and removes rules for printed bills.
    protectedCss: '',
    keepUnusedStyles: true,
    selectorManager: { componentFirst: true },
    styleManager: { sectors: STYLE_SECTORS as never },
    assetManager: { uploadFile: uploadPictures as never },
    blockManager: {
      appendOnClick: (block) => void insertChosenVariable(appendBlock(editor, block), block, controller),
    },
    plugins: [
      ({ Blocks }) => createBillBlocks().forEach((block) => Blocks.add(block.id, block)),
      usePlugin(getPlugin(basicBlocks), { blocks: BASIC_BLOCKS, stylePrefix: '' }),
      usePlugin(getPlugin(webPagePreset), { useCustomTheme: false }),
    ],
  })

  /** Uploads pictures, because many mail programs don't show pictures that are part of the text. */
  async function uploadPictures(
    { dataTransfer, target }: DragEvent,
    onUploaded?: (reply: object) => void,
    dropTarget?: DropTarget,
  ) {
    pendingUploads++
    const files = [...(dataTransfer?.files ?? (target as HTMLInputElement).files ?? [])]
    // Files from the builder's frame are not instances of this page's `Blob`, so they would be uploaded as text.
    const copies = files.map((file) => new File([file], file.name, { type: file.type }))
    const addresses = await Promise.all(copies.map((file) => uploadPicture(file).catch(reportError)))
    pendingUploads--
    const data = addresses.flatMap((address) => (address ? toAbsoluteUrl(address) : []))
    if (data.length) editor.Assets.add(data)
    // A picture that was dropped on the page is already shown there. Remove it if the upload failed.
    if (data.length) onUploaded?.({ data })
    else dropTarget?.componentView.model.remove()
  }
  const save = () => {
    if (pendingUploads) toast('info', LANG.PLEASE_WAIT_A_WHILE_UPLOADING_IMAGE)
    else void controller.save(getBody(editor))
  }
  addToolbarButtons(editor, save)
  makeBlocksFocusable(editor)
  editor.on('block:drag:stop', (dropped, block) => void insertChosenVariable(dropped, block, controller))
  // HTML that is pasted into the import dialog is cleaned like a stored template, because it may contain unsafe HTML.
  editor.on('parse:html:before', (parsing) => {
    if (editor.Modal.isOpen()) parsing.input = toEditorMarkup(parsing.input)
  })
  editor.onReady(() => {
    editor.Panels.getButton('views', 'open-blocks')?.set('active', true)
    editor.on('update', () => controller.onBodyChange(() => getBody(editor)))
    // While the person types, the builder doesn't report an update. It reports one when the text loses the focus.
    editor.on('component:input', controller.markUnsaved)
  })
  return { save }
}

function addToolbarButtons(editor: Editor, save: () => void): void {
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
  // Keep the open tab open when it is clicked. Otherwise, the panel would be empty.
  editor.Panels.getPanel('views')?.buttons.invoke('set', 'togglable', false)
  editor.getContainer()?.addEventListener('keydown', ({ key, target }) => {
    if (key === 'Enter' && target instanceof HTMLElement && target.role === 'button') target.click()
  })
}

/** People who use the keyboard can then move the focus to a block and press Enter. */
function makeBlocksFocusable({ Blocks }: Editor): void {
  for (const block of Blocks.getAll().models)
    block.set('attributes', { ...block.get('attributes'), role: 'button', tabindex: 0 })
}

const findWrapper = (editor: Editor): Component | undefined =>
  editor.Components.getById(CONTENT_ELEMENT_ID) ?? undefined

/** For people who can't drag: a clicked block is added at the end of the page. */
const appendBlock = (editor: Editor, block: Block) =>
  (findWrapper(editor) ?? editor.getWrapper())?.append(block.getContent() as string)[0]

async function insertChosenVariable(
  element: Component | undefined,
  block: Block,
  controller: TemplateEditorController,
): Promise<void> {
  const placeholder = await controller.choosePlaceholder(element?.getAttributes?.().data, block.getLabel())
  if (placeholder) element?.components(placeholder)
}

const getBody = (editor: Editor) =>
  joinCssAndHtml(normalizeCss(editor.getCss() ?? ''), toStoredMarkup(editor.getWrapper()!.getInnerHTML()))

/**
 * The builder splits CSS properties such as `vertical-align` or `white-space` into the parts that this browser
 * supports. Other browsers and mail programs may not know these parts. When the browser itself writes the rules as
 * text, it merges the parts again.
 */
function normalizeCss(css: string): string {
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(css)
  return [...sheet.cssRules].map(({ cssText }) => cssText).join('\n')
}
