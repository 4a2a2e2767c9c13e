// What the numbers of recognised articles say about the recognition.

import { numberToChineseNumeral } from '../base/chineseNumerals'
import type { ImportWarning, ParsedArticle } from './lawImport'

const MAX_SPAN = 10_000

/** Inserted articles such as 第十条之一 have no place in the sequence. Who has a PDF is told that a Word file reads better. */
export function checkNumbers(articles: readonly ParsedArticle[], isPdf: boolean): ImportWarning[] {
  const numbers = articles.filter(({ displayNumber }) => !displayNumber.includes('之')).map((one) => one.articleNumber)
  const repeated = [...new Set(numbers.filter((number, index) => numbers.indexOf(number) < index))]
  if (repeated.length > 0) {
    return [
      {
        message: `有 ${repeated.length} 个条号出现了不止一次`,
        suggestion: `点击条号可对比各处内容。一份文件里有几部法规时各自从第一条起编号${isPdf ? '；若是识别错位，建议改用 Word 版重新导入' : ''}。`,
        articleRefs: repeated.slice(0, 12).map(toRef),
      },
    ]
  }
  return [...checkOrder(numbers, isPdf), ...checkGaps(numbers, isPdf)]
}

function checkOrder(numbers: number[], isPdf: boolean): ImportWarning[] {
  const misplaced = numbers.filter((number, index) => index > 0 && number <= (numbers[index - 1] ?? 0))
  if (misplaced.length === 0) return []
  return [
    {
      message: `有 ${misplaced.length} 处条文顺序与条号不一致，可能被识别错位`,
      suggestion: `点击条号跳转核对前后内容；如确有错乱，${isPdf ? '建议改用 Word 版重新导入（PDF 分栏排版容易引发此问题）' : '先在文件里改好顺序再导入'}。`,
      articleRefs: misplaced.slice(0, 8).map(toRef),
    },
  ]
}

function checkGaps(numbers: number[], isPdf: boolean): ImportWarning[] {
  const [first = 0, last = 0] = [numbers[0], numbers.at(-1)]
  if (last <= first || last - first >= MAX_SPAN) return []
  const present = new Set(numbers)
  const span = Array.from({ length: last - first + 1 }, (_, index) => first + index)
  const missing = span.filter((number) => !present.has(number))
  if (missing.length === 0) return []
  return [
    {
      message: `有 ${missing.length} 个条号未识别到`,
      suggestion: `点击条号可确认：条文预览显示「无匹配条文」即该条确实缺失。原文本就没有的（如已删除条款）可忽略；${isPdf ? '否则多为 PDF 排版漏识别，建议换 Word 版重新导入，或' : '确实漏了的，'}导入后在法规页用「添加法条」补录。`,
      articleRefs: missing.slice(0, 12).map(toRef),
    },
  ]
}

function toRef(articleNumber: number) {
  const isWritable = articleNumber > 0 && articleNumber < 100_000
  return { articleNumber, label: `第${isWritable ? numberToChineseNumeral(articleNumber) : articleNumber}条` }
}
