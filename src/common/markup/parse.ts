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

let isReadingInput = false

/** Filters follow a whole expression. Read after `?` or `:`, they would take only the last branch of a condition. */
jsep.hooks.add('gobble-expression', function (found) {
  if (isReadingInput) return void (isReadingInput = false)
  if (!/^$|[([,;]$/.test(this.expr.slice(0, this.index).trimEnd())) return
  isReadingInput = true
  found.node = this.gobbleExpression()
  while (found.node && this.char === '|') found.node = readFilter(this, found.node)
})

function readFilter(reader: jsep.HookScope, input: jsep.Expression): jsep.Expression {
  reader.index++
  reader.gobbleSpaces()
  const name = reader.gobbleIdentifier()?.name
  const given = []
  reader.gobbleSpaces()
  while (reader.char === ':') {
    reader.index++
    given.push(reader.gobbleExpression() || reader.throwError('Expected an argument'))
  }
  return { type: 'Filter', name, input, arguments: given }
}

const parsed = new Map<string, Expression>()

/** Throws on what cannot be read. */
export function parse(source: string): Expression {
  if (!parsed.has(source)) parsed.set(source, jsep(source) as unknown as Expression)
  return parsed.get(source)!
}
