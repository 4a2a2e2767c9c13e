// Address, model and key of a service in the cloud.

import { type KeyboardEvent, useId } from 'react'
import { AI_PROVIDERS } from '../../../../shared/ai/providers'
import { isModelConnected } from '../../../../shared/ai/settings'
import { Columns, FieldRow, Hint, toneClass } from '../../../ui/arrangement'
import { Button } from '../../../ui/Button'
import { Field, TextField } from '../../../ui/fields'
import type { ModelSettings } from './useModelSettings'
import styles from './aiSettings.module.css'

export function ModelFields({ model }: { model: ModelSettings }) {
  const { provider } = model.settings
  return (
    <>
      {provider === 'custom' && <BaseUrlField model={model} />}
      <Columns className={provider === 'kestrane' ? styles.whole : undefined}>
        {provider !== 'kestrane' && <ModelField model={model} />}
        <KeyField model={model} />
      </Columns>
    </>
  )
}

function BaseUrlField({ model }: { model: ModelSettings }) {
  return (
    <FieldRow className={styles.withButton}>
      <TextField
        label="服务地址（OpenAI 兼容）"
        placeholder="https://api.example.com/v1"
        title="填到 /v1 为止即可，末尾的 /chat/completions 会自动去掉"
        value={model.baseUrl}
        onChange={model.typeBaseUrl}
        onBlur={model.saveBaseUrl}
        onKeyDown={onEnter(model.saveBaseUrl)}
      />
      <Button onClick={() => model.saveBaseUrl()}>保存</Button>
    </FieldRow>
  )
}

function ModelField({ model }: { model: ModelSettings }) {
  const { models } = AI_PROVIDERS[model.settings.provider]
  return (
    <div className={styles.field}>
      {models.length > 0 ? (
        <ModelList models={models} model={model} />
      ) : (
        <TextField
          label="使用模型"
          placeholder="模型名称，如 deepseek/deepseek-chat"
          value={model.model}
          onChange={model.typeModel}
          onBlur={() => model.chooseModel(model.model)}
          onKeyDown={onEnter(() => model.chooseModel(model.model))}
        />
      )}
      <Hint>需要向 AI 提交截图时，请选择支持看图的模型（如通义千问 VL 系列）；DeepSeek 各版本只支持文字。</Hint>
    </div>
  )
}

type ModelListProps = { models: readonly string[]; model: ModelSettings }

/** The stored model is there too, when it isn't one of the suggested. */
export function ModelList({ models, model: { model, chooseModel } }: ModelListProps) {
  return (
    <Field label="使用模型">
      <select value={model} onChange={(event) => chooseModel(event.target.value)}>
        {!models.includes(model) && <option value={model}>{model || '请选择模型'}</option>}
        {models.map((name) => (
          <option key={name}>{name}</option>
        ))}
      </select>
    </Field>
  )
}

function KeyField({ model }: { model: ModelSettings }) {
  const { provider, hasApiKey, keyStorage } = model.settings
  const words = provider === 'kestrane' ? TOKEN_WORDS : KEY_WORDS
  const request = isModelConnected(model.settings) ? '本机和内网的服务一般不用填' : words.request
  const hintId = useId()
  return (
    <div className={styles.field}>
      <FieldRow className={styles.withButton}>
        <TextField
          type="password"
          autoComplete="off"
          label={words.name + (hasApiKey ? '（已保存）' : '')}
          aria-describedby={hintId}
          placeholder={hasApiKey ? `●●●●●●●● 粘贴新${words.name}可更换` : request}
          value={model.typedKey}
          onChange={model.typeKey}
          onBlur={() => model.verifyPastedKey(model.typedKey)}
          onKeyDown={onEnter(() => model.verifyPastedKey(model.typedKey))}
        />
        {hasApiKey && !model.typedKey && <Button onClick={model.clearKey}>清除</Button>}
      </FieldRow>
      <Hint id={hintId}>粘贴后自动验一次，不用再点保存；服务商不认的{words.name}会直接清空。</Hint>
      {(keyStorage === 'session' || keyStorage === 'plain') && (
        <p>
          <span className={toneClass('warning')}>
            这台电脑没有可用的加密存储，这把{words.name}
            {keyStorage === 'session' ? '没有保存，关闭程序后要重新粘贴。' : '没有加密保存。'}
          </span>
        </p>
      )}
    </div>
  )
}

function onEnter(store: () => Promise<void>) {
  return ({ key }: KeyboardEvent) => {
    if (key === 'Enter') void store()
  }
}

const KEY_WORDS = { name: '密钥', request: '粘贴密钥（一般以 sk- 开头）' }
const TOKEN_WORDS = { name: '访问令牌', request: '粘贴访问令牌' }
