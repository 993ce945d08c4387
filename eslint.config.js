import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

/** Imports run downwards only; each layer names the layers above it, which it may not reach. */
const below = (files, above) => ({
  files,
  ignores: ['**/*.test.ts'],
  rules: {
    'no-restricted-imports': ['error', { patterns: above.map((layer) => `@/${layer}/**`) }],
  },
})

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
    },
  },
  below(['src/runtime/**'], ['platform', 'common', 'api', 'store', 'components', 'pages']),
  below(['src/platform/**'], ['common', 'api', 'store', 'components', 'pages']),
  below(['src/api/**'], ['runtime', 'platform', 'common', 'store', 'components', 'pages']),
  below(['src/common/**'], ['store', 'components', 'pages']),
  below(['src/store/**'], ['components', 'pages']),
  below(['src/components/**'], ['pages']),
)
