/** While the pages of a scan are being read. `page` may say of how many. */
export function describeRecognition(page: string, isCloud: boolean): string {
  return isCloud ? `这是扫描件，模型服务正在识别第 ${page} 页` : `这是扫描件，正在本机识别第 ${page} 页（图片不出网）`
}
