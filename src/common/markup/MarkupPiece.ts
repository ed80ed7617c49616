import { defineComponent, h, nextTick, onMounted, shallowRef, type VNodeChild } from 'vue'
import { LANG } from '../language/texts'
import { drawNodes } from './draw'
import { Runner } from './Runner'
import { isDocument, Scope, type Offer } from './Scope'
import { treeOf } from './tree'

interface Props {
  markup: string
  /** Without one, nothing is evaluated. */
  offer?: Offer
  /** What the element with this id shows in place of its own content: `(id) => charts[id] && h(Chart, charts[id])`. */
  placed?: (id: string) => VNodeChild
}

const NAMES_TEXTS = /\bLANG\b/

/**
 * One piece of stored markup, such as a component of a dashboard. It must stand in a `MarkupBox`, which several may
 * share. It reads its props once: give it another `key` to start it anew.
 */
export const MarkupPiece = defineComponent(
  ({ markup, offer, placed }: Props, { emit }) => {
    const tree = treeOf(markup, !offer || isDocument(offer))
    const runner = new Runner()
    const scope = shallowRef(offer && Scope.over(offer))
    const isReady = shallowRef(!offer || !NAMES_TEXTS.test(markup))
    const texts =
      !isReady.value &&
      import('./allTexts').then(
        ({ allTexts }) => {
          scope.value = scope.value?.seeing(allTexts())
          isReady.value = true
        },
        () => (runner.isStopped.value = true),
      )
    onMounted(async () => {
      if (texts) await texts.then(() => nextTick())
      emit('drawn')
    })
    return () => {
      if (runner.isStopped.value) return h('p', { role: 'alert' }, LANG.COULD_NOT_LOAD)
      return isReady.value && drawNodes(tree, { runner, scope: scope.value, placed })
    }
  },
  { props: ['markup', 'offer', 'placed'], emits: { drawn: () => true } },
)
