// The model services that the user can choose.

export type AiProvider = 'kestrane' | 'deepseek' | 'qwen' | 'openrouter' | 'ollama' | 'custom'

type ProviderInfo = {
  label: string
  /** Empty where the address comes from elsewhere: the maker's gateway, and the user's own service. */
  baseUrl: string
  /** The first is taken when the user changes to this service. */
  models: readonly string[]
}

export const AI_PROVIDERS: Readonly<Record<AiProvider, ProviderInfo>> = {
  kestrane: { label: 'Kestrane AI', baseUrl: '', models: [] },
  deepseek: {
    label: 'DeepSeek',
    baseUrl: 'https://api.deepseek.com/v1',
    models: ['deepseek-flash', 'deepseek-v4-pro'],
  },
  qwen: {
    label: '通义千问',
    baseUrl: 'https://dashscope.aliyuncs.com/compatible-mode/v1',
    // The last one reads pictures.
    models: ['qwen-plus', 'qwen-long', 'qwen-max', 'qwen-turbo', 'qwen-vl-max'],
  },
  openrouter: {
    label: 'OpenRouter',
    baseUrl: 'https://openrouter.ai/api/v1',
    models: [
      'deepseek/deepseek-v4.1-flash',
      'deepseek/deepseek-chat',
      'qwen/qwen-2.5-72b-instruct',
      'anthropic/claude-sonnet-4.5',
    ],
  },
  ollama: { label: '离线模式', baseUrl: 'http://127.0.0.1:11434/v1', models: [] },
  custom: { label: '自定义服务', baseUrl: '', models: [] },
}

export function isAiProvider(value: unknown): value is AiProvider {
  return typeof value === 'string' && Object.hasOwn(AI_PROVIDERS, value)
}
