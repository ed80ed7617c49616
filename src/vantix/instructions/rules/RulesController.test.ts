import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { demo, getShownMessages } from '@/common/testing/harness'
import { signInOnSite } from '@/vantix/api/testing/onSite'
import { RulesController } from './RulesController'

async function rulesOf(title: string) {
  signInOnSite('admin')
  const [{ id, type }] = demo.site.graph.all('INSTRUCTION', { title, ref_type: 'CL' }) as never as [
    RulesController['instruction'],
  ]
  const rules = new RulesController({ id, type })
  await rules.reload()
  return rules
}

test.each([
  [{ name: 'Ticked', condition: 'checked' }, true],
  [{ name: 'Zero', condition: '>', compare: '0' }, true],
  [{ name: 'Range', condition: 'between' }, false],
  [{ name: '', condition: 'checked' }, false],
  [{ name: 'Open', condition: '', compare: '1' }, false],
])('%j is saved: %s', async (rule, isSaved) => {
  const rules = await rulesOf('Prove the circuit dead')
  rules.rule = rule
  await rules.saveRule()
  expect(demo.sent('POST ppm/v3/irule')).toHaveLength(Number(isSaved))
  expect(getShownMessages().includes('warning: Name, Compare and Condition are mandatory')).toBe(!isSaved)
})

test('a changed rule outlasts a refusal in the editor, and is listed once it is accepted', async () => {
  const rules = await rulesOf('Motor current (A)')
  rules.clearRuleObj(rules.linked.allRows[0])
  rules.rule.compare = '9,13'
  const mend = demo.on('PUT ppm/v3/irule', refusal('No.'))
  await rules.saveRule()
  expect([rules.rule.compare, rules.linked.allRows[0]!.compare]).toEqual(['9,13', '8,14'])
  mend()
  await rules.saveRule()
  expect([rules.rule.id, rules.linked.allRows.map(({ compare }) => compare)]).toEqual([undefined, ['9,13']])
})

test('an unlinked rule stays with the site and can be linked again', async () => {
  const rules = await rulesOf('Motor current (A)')
  const rule = rules.linked.allRows[0]!
  const isOffered = () => rules.choices.some(({ value }) => value === rule.id)
  await rules.dissociateRule(rule)
  expect([rules.linked.allRows, isOffered()]).toEqual([[], true])
  rules.chosen = rule.id
  await rules.associateRule()
  expect([rules.linked.allRows.length, isOffered()]).toEqual([1, false])
})
