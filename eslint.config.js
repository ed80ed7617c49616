import js from '@eslint/js'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

/** Which other apps each folder of `src` may import. All of them may import `common`. */
const MAY_IMPORT = {
  common: [],
  front: [],
  admin: [],
  vantix: [],
  'template-editor': [],
  stock: ['vantix', 'purchase/(api|records|requests)'],
  purchase: ['vantix', 'stock/(api|records|frame|lookups|lines|items|testing)'],
  staff: ['vantix', 'stock/items'],
}

/**
 * The shared folders of the maintenance module, lowest first. Each may import only the folders before it. All other
 * folders of the module are features, and may import all of these. `import()` is not restricted: a picker or a viewer
 * uses it to open a feature's dialog.
 */
const VANTIX_LAYERS = ['records', 'api', 'frame', 'pickers', 'forms', 'viewer']

/**
 * The shared folders of `common`, lowest first. Each may import only the folders before it. The other folders of
 * `common` may import all of these.
 */
const COMMON_LAYERS =
  'settings constants rights language session toast format http screen society files phone ui'.split(' ')

/** Code that must work without Vue. The sign-in page doesn't use it, and the other pages load it later. */
const PLAIN = ['http', 'session', 'toast']
const WITHOUT_VUE = ['src/front/**', `src/common/{${PLAIN}}/**`, 'src/*/main.ts']

const TESTS = ['**/*.test.ts', 'src/**/testing/**']

/** `npm run check` passes a TypeScript project that contains only the folders to check. */
const typesFrom = process.env.LINT_PROJECT ? { project: process.env.LINT_PROJECT } : { projectService: true }

function boundaries(app) {
  const others = Object.keys(MAY_IMPORT).filter((other) => other !== app && other !== 'common')
  const allowed = MAY_IMPORT[app].map((folder) => `(?!${folder}/)`).join('')
  return [
    {
      regex: `^@/${allowed}(${others.join('|')})/`,
      message: `${app} may not import this app. Move what both need to src/common.`,
    },
    {
      regex: `^\\.\\./(\\.\\./|(${others.join('|')}|common)/)`,
      message: "Import from further away as '@/…', so that the boundaries between the apps can be checked.",
    },
  ]
}

/**
 * `up` matches the start of an import path that can lead to other folders of the module. For files in a subfolder it
 * leaves out "../", because that path stays within `folder`.
 */
function layer(module, layers, folder, up) {
  const allowed = layers.slice(0, layers.indexOf(folder) + 1)
  return {
    regex: `^(${up})(?!(${allowed.join('|')})(/|$))`,
    message: `${module}/${folder} may import only ${allowed.join(', ')}. Move what it needs down, or hand it in.`,
  }
}

const noDemo = { regex: '^@demo/|/testing/', message: 'Only tests may use the demo site and the test helpers.' }
const noVue = { regex: '^vue|\\.vue$', message: 'This code runs before the framework loads. Keep it plain TypeScript.' }
const restrict = (...patterns) => ({ 'no-restricted-imports': ['error', { patterns }] })

export default ts.config(
  { ignores: ['dist', 'src/public'] },
  js.configs.recommended,
  ts.configs.recommended,
  vue.configs['flat/essential'],
  {
    files: ['**/*.{ts,vue}'],
    languageOptions: {
      parserOptions: { parser: ts.parser, ...typesFrom, extraFileExtensions: ['.vue'] },
    },
    rules: {
      'no-undef': 'off', // The type check already finds undefined names.
      'vue/multi-word-component-names': 'off', // Components are imported by name, never registered globally.
      'vue/no-v-html': 'error',
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { ignoreRestSiblings: true, argsIgnorePattern: '^_' }],
      'no-restricted-syntax': [
        'error',
        { selector: 'PrivateIdentifier', message: "Use TypeScript's `private`: # fields do not redraw." },
        {
          selector: "MemberExpression[object.name='LANG'][computed=true][property.type!='Literal']",
          message: 'Name the text, as in LANG.CANCEL: the build keeps only the texts that it sees named.',
        },
      ],
    },
  },
  { files: ['**/*.{js,mjs}'], languageOptions: { globals: { process: 'readonly', console: 'readonly' } } },
  Object.keys(MAY_IMPORT).flatMap((app) => [
    { files: [`src/${app}/**`], rules: restrict(...boundaries(app), noDemo) },
    { files: WITHOUT_VUE.map((files) => [`src/${app}/**`, files]), rules: restrict(...boundaries(app), noDemo, noVue) },
    { files: TESTS.map((files) => [`src/${app}/**`, files]), rules: restrict(...boundaries(app)) },
  ]),
  Object.entries({ common: COMMON_LAYERS, vantix: VANTIX_LAYERS }).flatMap(([module, layers]) =>
    layers.flatMap((folder) =>
      Object.entries({ '**/*': `@/${module}/`, '*': `@/${module}/|\\.\\./` }).map(([files, up]) => ({
        files: [`src/${module}/${folder}/${files}.{ts,vue}`],
        ignores: TESTS,
        rules: restrict(
          ...boundaries(module),
          noDemo,
          layer(module, layers, folder, up),
          ...(PLAIN.includes(folder) ? [noVue] : []),
        ),
      })),
    ),
  ),
)
