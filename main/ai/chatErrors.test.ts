import { expect, test } from 'vitest'
import { describeChatError } from './chatErrors'
import { ChatHttpError, EgressCanceledError } from './transportErrors'

const cases = [
  { error: new EgressCanceledError(), provider: 'qwen', message: '已取消：这一步的材料没有发送' },
  { error: new ChatHttpError(401, ''), provider: 'qwen', message: '服务商拒绝了这把密钥' },
  {
    error: new ChatHttpError(403, '{"error":{"code":"AllocationQuota","message":"free tier exhausted"}}'),
    provider: 'qwen',
    message: '服务商没有接受这次请求（403）：free tier exhausted',
  },
  { error: new ChatHttpError(404, ''), provider: 'ollama', message: '本地未安装所选模型' },
  {
    error: new ChatHttpError(404, '{"error":{"message":"No endpoints found matching your data policy"}}'),
    provider: 'openrouter',
    message: '服务商按你账户里的隐私设置拦下了这个模型',
  },
  {
    error: new ChatHttpError(400, '{"error":{"message":"x/y is not a valid model ID"}}'),
    provider: 'openrouter',
    message: '找不到这个模型：请核对模型名称与服务地址是否匹配',
  },
  {
    error: new ChatHttpError(
      429,
      '{"error":{"message":"You exceeded your current quota, please check your plan and billing details: /error-code#token-limit"}}',
    ),
    provider: 'qwen',
    message: '请求被限流或账户余额不足',
  },
  {
    error: new ChatHttpError(402, '{"error":{"message":"Insufficient Balance"}}'),
    provider: 'deepseek',
    message: '模型服务的账户余额不足',
  },
  {
    error: new ChatHttpError(503, 'load balancer has no provisioned upstream'),
    provider: 'custom',
    message: '服务返回错误（503）',
  },
  {
    error: new ChatHttpError(500, 'x'.repeat(300)),
    provider: 'qwen',
    message: `服务返回错误（500）：${'x'.repeat(120)}。请过几分钟再试`,
  },
  { error: new ChatHttpError(413, '<html>'), provider: 'custom', message: '材料太大，模型服务没有收下' },
  { error: new ChatHttpError(401, '<html>'), provider: 'custom', message: '服务商拒绝了这把密钥' },
  { error: new ChatHttpError(405, '<html>'), provider: 'custom', message: '这个地址上没有模型接口' },
  { error: new ChatHttpError(401, '该令牌额度已用尽'), provider: 'custom', message: '模型服务的账户余额不足' },
  {
    error: new TypeError('fetch failed', { cause: { code: 'SELF_SIGNED_CERT_IN_CHAIN' } }),
    provider: 'custom',
    message: '服务的安全证书没有通过核对',
  },
  {
    error: Object.assign(new Error('database disk image is malformed'), { code: 'SQLITE_CORRUPT' }),
    provider: 'qwen',
    message: '数据库里有损坏的地方',
  },
  { error: new DOMException('', 'AbortError'), provider: 'qwen', message: '连接超时' },
  { error: new DOMException('', 'AbortError'), provider: 'ollama', message: '未检测到本地模型服务' },
  { error: new TypeError('fetch failed'), provider: 'qwen', message: '连不上模型服务商' },
] as const

for (const { error, provider, message } of cases) {
  test(`${provider}, ${error.message.slice(0, 60)}: ${message.slice(0, 20)}`, () => {
    expect(describeChatError(error, provider).slice(0, message.length)).toBe(message)
  })
}
