import { defineComponent, h, nextTick, onMounted, shallowRef, type VNodeChild } from 'vue'
import { LANG } from '../language/texts'
import { drawNodes } from './draw'
import { ExpressionEvaluator } from './ExpressionEvaluator'
import { isDocument, Scope, type ScopeOptions } from './Scope'
import { parseMarkup } from './parseMarkup'

interface Props {
  markup: string
  /** What the expressions in the HTML can access. Without it, they are not evaluated. */
  scopeOptions?: ScopeOptions
  /**
   * Returns the new content for the element with this id, or nothing to keep the old content.
   * Example: `(id) => charts[id] && h(Chart, charts[id])`.
   */
  getReplacement?: (id: string) => VNodeChild
}

const TEXT_TABLE_NAME = /\bLANG\b/

/**
 * Shows one piece of stored HTML, such as a component of a dashboard. It must be within a `MarkupBox`, which can
 * contain several pieces. It reads its props only once, so change its `key` to start it again with other props.
 */
export const MarkupPiece = defineComponent(
  ({ markup, scopeOptions, getReplacement }: Props, { emit }) => {
    const tree = parseMarkup(markup, !scopeOptions || isDocument(scopeOptions))
    const evaluator = new ExpressionEvaluator()
    const scope = shallowRef(scopeOptions && Scope.create(scopeOptions))
    const isReady = shallowRef(!scopeOptions || !TEXT_TABLE_NAME.test(markup))
    const textsLoad =
      !isReady.value &&
      import('./allTexts').then(
        ({ createLangVariable }) => {
          scope.value = scope.value?.withReadOnlyVariables(createLangVariable())
          isReady.value = true
        },
        () => (evaluator.isStopped.value = true),
      )
    onMounted(async () => {
      if (textsLoad) await textsLoad.then(() => nextTick())
      emit('drawn')
    })
    return () => {
      if (evaluator.isStopped.value) return h('p', { role: 'alert' }, LANG.COULD_NOT_LOAD)
      return isReady.value && drawNodes(tree, { evaluator, scope: scope.value, getReplacement })
    }
  },
  { props: ['markup', 'scopeOptions', 'getReplacement'], emits: { drawn: () => true } },
)
