// The one test of local versus cloud. A provider's name never decides it.

const LOOPBACK_HOSTS = ['127.0.0.1', 'localhost', '::1', '[::1]']

/** Asks the parsed host: `http://127.0.0.1@example.cn` is no local address. */
export function isLoopbackUrl(url: string): boolean {
  return URL.canParse(url) && LOOPBACK_HOSTS.includes(new URL(url).hostname)
}

/** With the port, when one is given. What doesn't parse stays as it is written. */
export function hostOf(baseUrl: string): string {
  return URL.canParse(baseUrl) ? new URL(baseUrl).host : baseUrl
}

export const LOCAL_ONLY_BLOCK_MESSAGE =
  '已开启「仅本地模型」：当前 AI 配置指向云端服务，材料不会发送。请改用本机的服务地址，或在设置的「隐私与安全」中关闭该开关'
