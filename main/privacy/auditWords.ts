// The word lists by which the audit tells leftover names and sensitive information from the rest of a masked text.

import { characters, words } from './partyWords'

/** Two characters that begin with a surname and name nobody. */
export const COMMON_WORDS: ReadonlySet<string> = new Set(
  words(`
    高度 黄金 白色 江湖 文件 石油 马上 金额 万元 方面 时间 应当 主要 关于 于是 能够 成为 成立 和解 和谈 许可 任何 常见
    平等 史实 华南 华北 东方 南方 北方 朱红 水平 水电 云南 山东 山西 乐于 安全 安排 全部 全额 相关 相应 支付 支持 从事
    从而 本案 本次 本人 等等 公司 国家 国内 文书 文中 明确 明显 通知 通过 包括 包含 季度 顾及 计算 计划 柴油 班级 费用
    程度 戴上 强制 强调 贺电 甘愿 武装 龙头 叶片 幸好 黎明 白天 白银 从前 咸水 赖以 双方 闻名 党委 劳动 服务 公众 社会
    实施 国律 申请 堵塞 冉冉 宰杀 温度 别的 庄重 连续 茹素 艾滋 鱼类 容易 向上 古代 易于 戈壁 居住 衡量 步骤 都是 满意
    国营 文明 广泛 东部 利益 越过 师傅 冷却 辛苦 简单 空间 曾经 沙滩 关系 相比 查明 后果 红色 游戏 权利 盖章 益处 位于
    有关 纪律 时总 和总 从律 向总 经总 万总 田总
  `),
)

/** Behind a surname: 刘总. */
export const TITLE_WORDS = words('总 律 姐 哥 姨 叔 老师 经理 主任 医生 法官 警官 科长 处长 院长')

/** Words by which friends and witnesses call somebody. */
export const NICKNAMES = words('胖子 瘦子 矮子 光头 刀疤 麻子 大炮')

/** At the end of a company's short name. Others, such as 材料, are words of any sentence. */
export const TRADE_WORDS = words('科技 贸易 实业 置业 地产 传媒 咨询 医药 建材 物流 服饰 家居 装饰 商贸 供应链')

/** Any company begins like this. */
export const GENERIC_COMPANY = words(`
  该 本 我 贵 对方 双方 各方 相关 有关 上述 所有 全部 部分 国内 国外 境内 境外
`)

/** Belongs to the sentence when it stands before a candidate. */
export const CANDIDATE_NOISE = characters(`
  的了是在与和或并及已未将被告诉称述应当从向对把给据按则即若此等另该其所者们为由以不没无可能要会须得过着之同请求方您你我他她咱想
`)

/** May stand right before a name. */
export const LEFT_CONNECTOR = characters('的给找和跟请让由向被与及同对称诉问派雇聘方位')

export const NOT_NAME_TAIL = characters('者人员的地得们等中时后前内外上下方')

/** At the end of what forms ask for: 车牌号, 曾用名. */
export const LABEL_TAIL = characters('号款费名表数租价型证期额率单量品职任部')

/** Whoever stands before one of these acts. "answered" is in exported mail. */
export const ACTOR_CUES = words(`
  说 称 表示 认为 主张 要求 提出 提交 提供 陈述 辩称 承认 否认 同意 拒绝 签订 签字 签署 到庭 出庭 answered 的电话
  的身份证 的账户 的微信 本人 先生 女士
`)

/** Up to here a text names a public body. */
export const INSTITUTIONS = words(`
  人民法院 人民检察院 仲裁委员会 公安机关 公安局 派出所 司法局 人民政府 市场监督管理局 人力资源和社会保障局
`)

/** By Article 28 of the Personal Information Protection Law. Broad words such as 健康 would always be found. */
export const SENSITIVE_CATEGORIES = [
  {
    category: '医疗健康',
    note: '病情与诊疗记录属法定敏感个人信息',
    words: words(`
      艾滋病 HIV 梅毒 乙肝 丙肝 肺结核 精神分裂 抑郁症 躁狂 癫痫 尿毒症 白血病 恶性肿瘤 癌症 化疗 透析 残疾等级
      伤残等级 病历 病史 诊断证明 出院小结 手术记录 流产 引产 不孕 艾滋 性病 吸毒 戒毒 精神残疾 智力残疾
    `),
  },
  {
    category: '宗教信仰',
    note: '宗教信仰属法定敏感个人信息',
    words: words('基督教 天主教 伊斯兰教 佛教 道教 穆斯林 法轮 宗教信仰 信教 教徒 礼拜 受洗'),
  },
  {
    category: '未成年人',
    note: '不满十四周岁未成年人的信息属法定敏感个人信息',
    words: words('未满十四周岁 不满十四周岁 未满14周岁 不满14周岁 幼儿园 小学生 学前班 婴儿 幼童'),
  },
  {
    category: '违法犯罪记录',
    note: '未公开的违法犯罪记录属敏感个人信息',
    words: words('刑满释放 前科 缓刑 假释 社区矫正 行政拘留 治安处罚 劳动教养 服刑 减刑'),
  },
  {
    category: '特定身份',
    note: '民族、政治面貌等特定身份属法定敏感个人信息',
    words: words('少数民族 维吾尔族 藏族 回族 党员 党籍 政治面貌 退役军人 现役军人'),
  },
]
