import pluginVue from 'eslint-plugin-vue'
import { defineConfigWithVueTs, vueTsConfigs } from '@vue/eslint-config-typescript'

/** Imports point one way: pages → components → common → kit. */
const layer = (files, ...forbidden) => ({
  files,
  rules: {
    'no-restricted-imports': ['error', { patterns: forbidden.map((group) => ({ group: [group] })) }],
  },
})

export default defineConfigWithVueTs(
  { ignores: ['dist', 'node_modules', 'android', 'ios'] },
  pluginVue.configs['flat/essential'],
  vueTsConfigs.recommended,
  {
    rules: {
      '@typescript-eslint/no-explicit-any': 'error',
      'vue/multi-word-component-names': 'off',
      'vue/no-v-html': 'error',
    },
  },
  layer(['src/kit/**'], '@/common/*', '@/components/*', '@/pages*', '@/app/*'),
  layer(['src/common/**'], '@/components/*', '@/pages*', '@/app/*'),
  layer(['src/components/**'], '@/pages*', '@/app/*'),
  layer(['src/pages*/**'], '@/pages*', '@/app/*'),
)
