// In a table only the heading tells what a number is.

import { readHeadedCells } from './tables'

export function findHeadedNumbers(text: string): [value: string, tag: string][] {
  const isHeading = (cell: string) => NUMBER_COLUMNS.some(({ heading }) => heading.test(cell))
  return readHeadedCells(text, isHeading, (cell, title) => {
    const tag = NUMBER_COLUMNS.find(({ heading }) => heading.test(title))?.tag ?? ''
    // Some banks print 6217****8820.
    const isNumber =
      /^[A-Za-z]{0,4}[\d -]{3,30}[\d *-]{3,30}[\dXx]$/.test(cell) ||
      (tag === '账号' && /^\d{4,}$/.test(cell)) ||
      (tag === '编号' && /^[A-Z]{1,4}\d{3,8}$/.test(cell))
    return isNumber ? [[cell, tag]] : []
  })
}

const NUMBER_COLUMNS = [
  { heading: /(?:账号|帐号|卡号|账户)$/, tag: '账号' },
  { heading: /尾号$/, tag: '账号' },
  { heading: /发票号码?$|发票代码$/, tag: '发票号' },
  { heading: /(?:证件?|身份证)(?:号码?|编号)$/, tag: '证件号' },
  { heading: /[^型标批文期字序信符楼房门条款项几案第件栋]号$/, tag: '编号' },
]
