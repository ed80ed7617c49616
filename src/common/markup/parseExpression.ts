import assignment from '@jsep-plugin/assignment'
import object from '@jsep-plugin/object'
import jsep from 'jsep'

export type Expression =
  | { type: 'Literal'; value: unknown }
  | { type: 'Identifier'; name: string }
  | { type: 'ArrayExpression'; elements: Expression[] }
  | { type: 'ObjectExpression'; properties: { computed: boolean; key: Expression; value: Expression }[] }
  | { type: 'MemberExpression'; computed: boolean; object: Expression; property: Expression }
  | { type: 'CallExpression'; callee: Expression; arguments: Expression[] }
  | { type: 'UnaryExpression'; operator: string; argument: Expression }
  | { type: 'BinaryExpression'; operator: string; left: Expression; right: Expression }
  | { type: 'AssignmentExpression'; operator: string; left: Expression; right: Expression }
  | { type: 'ConditionalExpression'; test: Expression; consequent: Expression; alternate: Expression }
  | { type: 'Compound'; body: Expression[] }
  | { type: 'Filter'; name: string; input: Expression; arguments: Expression[] }

jsep.plugins.register(assignment, object)
jsep.removeBinaryOp('|')

let isParsingFilterInput = false

/** In `a ? b : c | name`, the filter `name` applies to the result of the whole condition, not only to `c`. */
jsep.hooks.add('gobble-expression', function (result) {
  if (isParsingFilterInput) return void (isParsingFilterInput = false)
  if (!/^$|[([,;]$/.test(this.expr.slice(0, this.index).trimEnd())) return
  isParsingFilterInput = true
  result.node = this.gobbleExpression()
  while (result.node && this.char === '|') result.node = parseFilter(this, result.node)
})

function parseFilter(parser: jsep.HookScope, input: jsep.Expression): jsep.Expression {
  parser.index++
  parser.gobbleSpaces()
  const name = parser.gobbleIdentifier()?.name
  const args = []
  parser.gobbleSpaces()
  while (parser.char === ':') {
    parser.index++
    args.push(parser.gobbleExpression() || parser.throwError('Expected an argument'))
  }
  return { type: 'Filter', name, input, arguments: args }
}

const parsedExpressions = new Map<string, Expression>()

/** Throws if the source is not a valid expression. */
export function parseExpression(source: string): Expression {
  if (!parsedExpressions.has(source)) parsedExpressions.set(source, jsep(source) as unknown as Expression)
  return parsedExpressions.get(source)!
}
