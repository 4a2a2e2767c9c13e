import { expect, test } from 'vitest'
import {
  isPlausibleLandline,
  isPlausibleMobile,
  isPlausibleVin,
  isValidIdCard,
  isValidLuhn,
  isValidOrgCode,
  isValidUscc,
} from './identifiers'

// The valid ones are the examples that the standards print.
const cases = [
  {
    check: isValidIdCard,
    valid: ['11010519491231002X', '11010519491231002x', '440524188001010014'],
    invalid: [
      '110105194912310021', // another check character
      '11010519491331002X', // month 13
      '11010519491200002X', // day 00
      '1101051949123100', // an old number of 15 or 16 digits
      '11010519491231002X ', // more than the number
    ],
  },
  {
    check: isValidUscc,
    valid: ['91350100M000100Y43'],
    invalid: ['91350100M000100Y44', '91350100m000100y43', '91350100I000100Y43', '91350100M000100Y4'],
  },
  {
    check: isValidOrgCode,
    valid: ['D2143569-X', 'd2143569-x', 'D2143569X'],
    invalid: ['D2143569-1', 'D214356-X', 'D-2143569-X'],
  },
  { check: isValidLuhn, valid: ['6222021001116245702', '0'.repeat(16)], invalid: ['6222021001116245703'] },
  { check: isPlausibleVin, valid: ['LSVAU2180N2183294'], invalid: ['1'.repeat(17), 'L'.repeat(17)] },
  { check: isPlausibleLandline, valid: ['0571-88006699转801'], invalid: ['0571-880066991', '8613800138000'] },
  { check: isPlausibleMobile, valid: ['13800138000'], invalid: ['12800138000', '138001380001', '+8613800138000'] },
]
for (const { check, valid, invalid } of cases) {
  test(`${check.name} knows ${valid[0]}`, () => {
    expect([...valid, ...invalid].filter(check)).toEqual(valid)
  })
}
