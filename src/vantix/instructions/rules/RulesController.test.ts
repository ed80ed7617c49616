import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { demo, getShownMessages } from '@/common/testing/harness'
import { signInOnSite } from '@/vantix/api/testing/signInOnSite'
import { RulesController } from './RulesController'

async function loadRules(title: string) {
  signInOnSite('admin')
  const [{ id, type }] = demo.site.graph.findAll('INSTRUCTION', { title, ref_type: 'CL' }) as never as [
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
  const rules = await loadRules('Prove the circuit dead')
  rules.rule = rule
  await rules.saveRule()
  expect(demo.getRequests('POST ppm/v3/irule')).toHaveLength(Number(isSaved))
  expect(getShownMessages().includes('warning: Name, Compare and Condition are mandatory')).toBe(!isSaved)
})

test('a changed rule stays in the form after a refusal, and is listed after it was accepted', async () => {
  const rules = await loadRules('Motor current (A)')
  rules.clearRuleObj(rules.linkedRules.allRows[0])
  expect(rules.isRuleChanged).toBe(false)
  rules.rule.compare = '9,13'
  const restoreService = demo.setReply('PUT ppm/v3/irule', refusal('No.'))
  await rules.saveRule()
  expect([rules.rule.compare, rules.linkedRules.allRows[0]!.compare]).toEqual(['9,13', '8,14'])
  expect(rules.isRuleChanged, 'closing the dialog asks').toBe(true)
  restoreService()
  await rules.saveRule()
  expect([rules.rule.id, rules.linkedRules.allRows.map(({ compare }) => compare)]).toEqual([undefined, ['9,13']])
})

test('an unlinked rule still belongs to the site and can be linked again', async () => {
  const rules = await loadRules('Motor current (A)')
  const rule = rules.linkedRules.allRows[0]!
  const isOffered = () => rules.ruleChoices.some(({ value }) => value === rule.id)
  await rules.dissociateRule(rule)
  expect([rules.linkedRules.allRows, isOffered()]).toEqual([[], true])
  rules.chosenRuleId = rule.id
  await rules.associateRule()
  expect([rules.linkedRules.allRows.length, isOffered()]).toEqual([1, false])
})
