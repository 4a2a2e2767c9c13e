// In a table only the heading tells what a number is, and in a chat who writes: 7-1102何丽娟 lives there.

import { readHeadedCells } from './tables'

export function findHeadedNumbers(text: string): [value: string, tag: string][] {
  const isHeading = (cell: string) => NUMBER_COLUMNS.some(({ heading }) => heading.test(cell))
  const writers = text.match(HOME_OF_WRITER) ?? []
  // 2. 卫东 9-804 and 3. 3-1502 柯芳, where others write so
  const listed = (text.match(HOME_IN_LIST) ?? []).filter((home) => writers.length > 0 || /-.+-/.test(home))
  const homes = [...writers, ...listed].map((home): [string, string] => [home, '地址'])
  const numbers = readHeadedCells(text, isHeading, (cell, title): [string, string][] => {
    const tag = NUMBER_COLUMNS.find(({ heading }) => heading.test(title))?.tag ?? ''
    // Some banks print 6217****8820.
    const isNumber =
      /^[A-Za-z]{0,4}[\d -]{3,30}[\d *-]{3,30}[\dXx]$/.test(cell) ||
      (tag === '账号' && /^\d{4,}$/.test(cell)) ||
      (tag === '编号' && /^[A-Z]{1,4}\d{3,8}$/.test(cell)) ||
      (tag === '微信' && /^[A-Za-z][\w-]{5,19}$/.test(cell)) ||
      (tag === '地址' && HOME.test(cell))
    return isNumber ? [[cell, tag]] : []
  })
  return [...homes, ...findListedNumbers(text), ...numbers]
}

/** 发票号码65740612、99959323 and 微信panxl88、panxl89: the word stands before the first alone, and all are written alike. */
function findListedNumbers(text: string): [value: string, tag: string][] {
  return [...text.matchAll(LISTED)].flatMap(([, first = '', others = '']) => {
    // A day may stand below the number of an invoice.
    const isAlike = (one: string) => shapeOf(one) === shapeOf(first) && (!DAY.test(one) || DAY.test(first))
    const alike = (others.match(/[\w-]{5,24}/g) ?? []).filter(isAlike)
    return (alike.length > 0 ? [first, ...alike] : []).map((value): [string, string] => [value, '编号'])
  })
}

const DAY = /^20\d\d(?:0[1-9]|1[0-2])(?:[0-2]\d|3[01])$/
const shapeOf = (number: string) => (/^[A-Za-z]{3}/.test(number) ? 'account' : number.replace(/\d/g, '0'))
const LISTED =
  /(?<=(?:[^型标批文期字序信符楼房门条款项几案第件]号码?|(?<!商品)编号|QQ|微信号?|发票|电话|传真|联系方式)(?:分别)?[是为]?[:：\s（(]{0,3})(?=[\w-]*\d)([\w-]{5,24})((?:[、，,；;和及与至到/\n~]\s?[\w-]{5,24}(?![\w-]|[年月日元万.]))+)/g

/** 3-1-502 */
const HOME = /^\d{1,2}(?:-\d{1,2})?-\d{3,4}$/
const HOME_OF_WRITER =
  /^\d{1,2}(?:-\d{1,2})?-\d{3,4}(?=\p{Script=Han}{1,6}[^\p{L}\d\s:：]{0,4}(?:[:：]| \d{1,2}:\d\d))|(?<=^\p{Script=Han}{1,6})\d{1,2}(?:-\d{1,2})?-\d{3,4}(?=[:：])/gmu
/** 涂师傅 5-1-204 15273690418 too */
const HOME_IN_LIST =
  /(?<=^(?:\d{1,3}[.、．] ?)?\p{Script=Han}{2,6}(?:[（(][^（()）\n]{1,10}[）)])? )(?:\d{1,2}|[A-Z])(?:-\d{1,2})?-\d{3,4}(?= |$)|(?<=^(?:\d{1,3}[.、．] ?)?)\d{1,2}(?:-\d{1,2})?-\d{3,4}(?= \p{Script=Han}{2,4}(?!\p{Script=Han}))/gmu

const NUMBER_COLUMNS = [
  { heading: /^(?:房|室|房间|门牌)号$/, tag: '地址' },
  { heading: /(?:账号|帐号|卡号|账户)$/, tag: '账号' },
  { heading: /(?:尾号|[后末][四4六6]位)$/, tag: '账号' },
  { heading: /微信(?:号|账号)?$/, tag: '微信' },
  { heading: /(?:电话|手机|座机|传真|联系方式|QQ)$/, tag: '电话' },
  { heading: /发票号码?$|发票代码$/, tag: '发票号' },
  { heading: /(?:证件?|身份证)(?:号码?|编号)$/, tag: '证件号' },
  { heading: /[^型标批文期字序信符楼房门条款项几案第件栋]号$/, tag: '编号' },
]
