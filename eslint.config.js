import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

/** Answers come late: what stands on a page opens and asks through that page, so that nothing follows a person who has left. */
const loose = {
  '@/common/navigation': ['go', 'showModal', 'askWhether'],
  '@/runtime': ['navigateTo', 'redirectTo', 'switchTab', 'reLaunch', 'navigateBack', 'showModal', 'showActionSheet'],
  '@/store/state': ['confirm'],
}
const paths = Object.entries(loose).map(([name, importNames]) => ({
  name, importNames, message: 'Take it from useNavigation(), which ends with the page.',
}))

/** Imports run downwards only; each layer names the layers above it, which it may not reach. */
const below = (files, above, isOnPage = false) => ({
  files,
  ignores: ['**/*.test.ts'],
  rules: {
    'no-restricted-imports': ['error', {
      ...(above.length && { patterns: above.map((layer) => `@/${layer}/**`) }),
      ...(isOnPage && { paths }),
    }],
  },
})

/** A name from outside, such as "constructor", finds what every plain object inherits. */
const named = 'TSTypeReference[typeName.name="Record"][typeArguments.params.0.type="TSStringKeyword"]'
const inherited = [
  `VariableDeclarator[init.type="ObjectExpression"] > Identifier > TSTypeAnnotation > ${named}`,
  `TSAsExpression[expression.type="ObjectExpression"] > ${named}`,
  `CallExpression[callee.name!="table"][arguments.0.type="ObjectExpression"] > TSTypeParameterInstantiation > ${named}`,
  'MemberExpression[computed=true][object.type="ObjectExpression"][property.type=/^(TSAsExpression|CallExpression)$/]',
].map((selector) => ({ selector, message: 'Make it with table(), which knows only its own names.' }))

/** A tap on what takes no focus, and holds nothing whose tap could rise to it. */
const plain = 'VElement[name=/^(article|b|div|h[1-6]|i|img|li|p|section|small|span|svg|time)$/]:not([name!="img"][children.length=0])'
const unpressed = `${plain}:not(:has(VElement[rawName=/^(a|button|component|slot)$|[A-Z]/])) > VStartTag`
  + ':has(VAttribute[key.name.name="on"][key.argument.name="click"])'
  + ':not(:has(VAttribute:matches([key.name="tabindex"], [key.argument.name="tabindex"], [value.value="option"], [key.name.name="html"])))'

/** What shows how the clocks stand where this phone happens to be. */
const local = [
  'CallExpression[callee.property.name=/^([gs]et(FullYear|Month|Date|Day|Hours|Minutes)|toLocale(Date|Time)String|getTimezoneOffset)$/]',
  'MemberExpression[object.name="Intl"][property.name="DateTimeFormat"]',
  'NewExpression[callee.name="Date"][arguments.length!=1]',
  'ImportDeclaration[source.value="dayjs"]',
].map((selector) => ({ selector, message: 'Parties are in China: take dayjs from @/common/utils/calendar, and now() from @/common/clock.' }))

export default ts.config(
  { ignores: ['dist/**', 'data/**', 'node_modules/**', 'public/**'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/essential'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: ts.parser } },
  },
  {
    rules: {
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      'vue/multi-word-component-names': 'off',
      'vue/no-v-html': 'error',
      'vue/no-restricted-syntax': ['error', {
        selector: 'VElement[name="form"]:not(:has(VElement[name="button"] > VStartTag > VAttribute[key.name="type"][value.value="submit"]))',
        message: 'Nothing sends this form: buttons do so only with type="submit".',
      }, {
        selector: unpressed,
        message: 'The keyboard can\'t press this: make it a button, or put one inside.',
      }],
    },
  },
  {
    files: ['src/**', 'server/**'],
    ignores: ['**/*.test.ts', 'src/runtime/table.ts'],
    rules: { 'no-restricted-syntax': ['error', ...inherited] },
  },
  {
    files: ['src/**'],
    ignores: ['**/*.test.ts', 'src/runtime/table.ts', 'src/common/utils/{calendar,china}.ts'],
    rules: { 'no-restricted-syntax': ['error', ...inherited, ...local] },
  },
  below(['src/runtime/**'], ['platform', 'common', 'api', 'store', 'components', 'pages']),
  below(['src/platform/**'], ['common', 'api', 'store', 'components', 'pages']),
  below(['src/api/**'], ['runtime', 'platform', 'common', 'store', 'components', 'pages']),
  below(['src/common/**'], ['store', 'components', 'pages']),
  below(['src/store/**'], ['components', 'pages']),
  below(['src/components/**'], ['pages']),
  below(['src/components/**/*.vue'], ['pages'], true),
  below(['src/pages/**'], [], true),
  // The dialog is itself what asks.
  below(['src/components/modal/**'], ['pages']),
)
