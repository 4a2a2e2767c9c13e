import { expect, test } from 'vitest'
import { readPersonName } from './personShape'

const NAMES = '李四 周强 吴静 林峰 葛平 王海涛 陈志远 赵国强 曾国强 郭小燕 石磊 欧阳明 罗玉婷 高峰'.split(' ')
const FOLLOWING = `民间借贷纠纷 买卖合同纠纷 房屋租赁合同纠纷 劳动争议 机动车交通事故责任纠纷 追偿权纠纷 名誉权纠纷 法定继承纠纷 承揽合同纠纷 典当纠纷
  分家析产纠纷 与被告 于2024年 的父亲 将房屋 因 诉称`

test('a name ends where the next word begins', () => {
  const wrong = NAMES.flatMap((name) =>
    FOLLOWING.split(/[ \n]+/)
      .filter((rest) => readPersonName(name + rest) !== name)
      .map((rest) => name + rest),
  )
  expect(wrong).toEqual([])
  for (const text of [
    '周强盗窃',
    '吴静起诉',
    '许强私刻公章',
    '孙丽于2024年',
    '葛平律师',
    '李明借给',
    '王海涛拒不还款',
  ]) {
    expect(text.startsWith(readPersonName(text) ?? '-') && readPersonName(text)?.length).toBe(
      text.startsWith('王') ? 3 : 2,
    )
  }
})

test('everyday words begin with no name', () => {
  const texts = `左腿骨折 车辆受损 曾多次 全家搬走 尚欠货款 常年在外 钱款 房屋漏水 连夜搬走 包工包料 时任经理 单方解除 和解协议 余款未付 方面认为
    任意处分 高兴地 查封 通晓当地 经传唤到庭 明知 安排 后来又 相继离开`
  expect(texts.split(/[ \n]+/).filter((text) => readPersonName(text))).toEqual([])
})
