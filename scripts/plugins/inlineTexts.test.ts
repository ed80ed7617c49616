import { expect, test } from 'vitest'
import { insertTexts } from './inlineTexts.ts'

const insertTestTexts = (code: string) => insertTexts(code, { ADD_UNIT: 'Add Unit', 'OFF-DUTY': 'Say "$&" ' })

test('each LANG.KEY becomes its exact text, followed by the key if that cannot be derived from the text', () => {
  expect(insertTestTexts(`f(LANG.ADD_UNIT, _unref(LANG)['OFF-DUTY'], settings.LANG_FILE_PATH)`)).toBe(
    `f(__text("Add Unit"), __text("Say \\"$&\\" ", "OFF-DUTY"), settings.LANG_FILE_PATH)`,
  )
})

test.each(['LANG.NO_SUCH_KEY', 'LANG[key]', 'f(LANG)'])('%s makes the build fail', (code) => {
  expect(() => insertTestTexts(code)).toThrow()
})
