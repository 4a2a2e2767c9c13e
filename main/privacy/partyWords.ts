// The word lists by which party names are told from the other words of legal Chinese.

/** After one of these a party's name stands. */
export const PERSON_ROLE_WORDS = words(`
  原告 被告人 被告 第三人 证人 上诉人 被上诉人 再审申请人 申请人 被申请人 申请执行人 被执行人 反诉原告
  反诉被告 甲方 乙方 丙方 丁方 委托人 受托人 出租人 承租人 出借人 借款人 贷款人 保证人 抵押人 出质人
  债权人 债务人 买方 卖方 买受人 出卖人 转让方 受让方 发包人 承包人 定作人 承揽人 法定代表人
  委托诉讼代理人 委托代理人 诉讼代理人 代理人 负责人 经办人 当事人 立遗嘱人 继承人 被继承人 受益人 投保人
  被保险人 劳动者 股东 实际控制人 联系人 签约人 签署人 发件人 收件人 抄送 主送 承办人 经手人 见证人
  介绍人 被害人 犯罪嫌疑人 自诉人 报案人 举报人 投诉人 监事 董事长 董事 总经理 法人代表 项目负责人
  财务负责人 出庭人 记录人 询问人 被询问人 谈话人 辩护人 辩护律师 代理律师 委派代表 授权代表 男方 女方 婚生女 婚生子 婚生女儿 婚生儿子
`)

/** After one of these and a colon a name stands: in forms, in accounts, in contracts. */
export const NAME_LABELS = words('姓名 名称 全称 户名 抬头 单位 公司 企业 代表')

/** What may follow a role word and is never a name. */
export const ROLE_FOLLOWING_TERM = words(`
  申请 利益 权利 义务 支付 请求 要求 承担 履行 责任 财产 债务 债权 行为 名义 住所 资格 能力 身份
  地位 范围 条件 期限 费用 损失 赔偿 补偿 处分 同意 承诺 通知 答复 单方 任意 主张 抗辩 举证 质证
  陈述 辩论 上诉 申诉 执行 保全 仲裁 诉讼 代理 委托 授权 签字 盖章 账户 账号 存款 收入 工资 报酬
  份额 股权 股份 出资 认缴 实缴 转让 受让 死亡 下落 失踪 继承 遗产 遗嘱 监护 抚养 赡养 扶养 婚姻
  离婚 子女 父母 配偶 本人 他人 对方 双方 各方 一方 另一 相应 有关 上述 该项 所有 全部 部分 其他
  单位 组织 机构 团体 企业 法人 个人 公民 居民 住户 用户 会员 成员 职工 雇员 权益 董事 监事 高管
  章程 查阅 查询 明确 明知 经济 相同 名称 名单 记录 决议
`)

/** The legal forms that end the name of an organisation, in the order in which they are tried. */
export const ORG_SUFFIX = words(`
  集团股份有限公司 集团有限责任公司 股份有限公司 有限责任公司 集团有限公司 有限公司 集团公司 公司 集团 律师事务所 会计师事务所 事务所 研究院
  研究所 司法鉴定所 司法鉴定中心 合作社
`)

/** More trades. Like the words of `GENERIC_CORE`, they alone name nobody. */
export const ORG_TRADES = words(
  '供销 城市建设 城市发展 智能 数据 冷链 零部件 箱包 家纺 童装 灯饰 厨具 广告 供应链 能源 节能 通信 通讯 交通 通用 应用 知识产权 会展 游戏 动漫 影视 软件 直播 电商 生态 养殖 托育 钢构 商砼 暖通 丝网 互娱 精酿 艺考 驾考 渣土 运维 光伏 新材料 长租 融资 小额 轮胎 玻纤 石膏 网约车 充电桩 猎头 芯片 月嫂 软装 代账',
)

/** Authorities and self-governing bodies are no parties. */
export const PUBLIC_BODY = words(`
  法院 检察院 公安 派出所 仲裁委 司法局 司法所 人民政府 政府 人大 管委会 管理局 监督管理 税务局 工商局
  市场监管 社保 医保 住建 自然资源 生态环境 银保监 证监会 人民银行 居民委员会 村民委员会 街道办
`)

/** Words that a match takes in before the name, in the order in which they are tried. */
export const ORG_LEADING_WORDS = words(`
  由 向 与 及 和 为 是 把 从 据 按 则 另 即 并 或 若 此 将 被 系 属 供 请 的 了 也 都 该
  我 你 他 她 它 在 给 对 等 如 经 至 到 受 同 同意 委托 授权 诉 与之 以及 其中 作为 关于
  针对 根据 依据 接受 户名 全名 全称 总包 分包
`)

/** Verbs that no organisation has in its name: what stands before them belongs to the sentence. */
export const NOT_IN_ORG_NAME = words(`
  持有 入职 任职 就职 离职 担任 签订 签约 签署 签收 收购 购买 起诉 拖欠 欠付 支付 提交 取得 要求 主张 承认 表示
  拒绝 导致 造成 隶属 挂靠 承建 名下 期间 以来 约定 退还 返还 赔偿 判令 请求
  代理 违反 损害 侵害 侵犯 遵守 服从 泄露 占用 投诉 归还 离开 联系 加入 进入 觉得 认为 知道 听说 解聘 另聘 聘请 更换 提出 召开 追加 怀疑 参观 主管 伪造 都怪
`)

/** With one of these alone before its legal form, an organisation is not named: 保险公司 is any insurer. */
export const GENERIC_CORE = words(`
  保险 物业 建筑 房产 地产 房地产 开发 投资 贸易 科技 管理 咨询 服务 运输 租赁 担保 银行 证券 基金
  信托 广告 传媒 实业 工程 装饰 医药 食品 化工 机械 电子 网络 信息 文化 教育 旅游 餐饮 酒店 商贸
  置业 控股 能源 自来水 环保 汽车 快递 物流 人力 劳务 保安 供应 销售 生产 律师 会计 审计 评估 公证 用人
  客户 一人 小贷 网贷 上市 国有 民营 外资 合资 空壳 皮包 保理 家政 搬家 装修 婚庆 留学 中介
  关联 对方 双方 各方 目标 相关 有关 上述 本案 该案 母 子 分 总
`)

export const SURNAMES = characters(`
  赵钱孙李周吴郑王冯陈褚卫蒋沈韩杨朱秦尤许何吕施张孔曹严华金魏陶姜戚谢邹喻柏水窦章云苏潘葛奚范彭郎鲁韦昌马苗凤花方
  俞任袁柳鲍史唐费廉岑薛雷贺倪汤滕殷罗毕郝安常乐于时傅皮齐康伍余元卜顾孟平黄和穆萧尹姚邵汪祁毛禹狄米贝明臧计伏成戴
  谈宋茅庞熊纪舒屈项祝董梁杜阮蓝闵席季麻强贾路娄江童颜郭梅盛林刁钟徐邱骆高夏蔡田樊胡凌霍虞万支柯管卢莫经房裘干解应
  宗丁宣邓郁单杭洪包诸左石崔吉钮龚程嵇邢滑裴陆荣翁荀羊惠甄曲家封芮储靳邴松井段富巫乌焦巴弓牧山谷车侯全班仰秋仲伊宫
  宁仇栾甘厉戎祖武符刘景詹束龙叶幸司黎薄印宿白怀蒲从鄂索咸籍赖卓蔺屠蒙池乔阴胥苍双闻莘党翟谭贡劳姬申堵冉宰雍桑桂濮
  牛寿通边扈燕冀浦尚农温别庄晏柴瞿阎充慕连茹习艾鱼容向古易慎戈廖庾居衡步都耿满弘匡国文寇广禄阙东欧殳沃利蔚越隆师巩
  聂晁敖融冷辛阚那简饶空曾沙养鞠须丰巢关相查后荆红游竺权盖益桓
  肖闫覃岳涂兰牟佟迟冼佘邝隋苟邬缪仝亓禤粟丘酆卞湛危昝贲於羿汲糜隗宓蓬郗暴钭韶郜蓟邰鬱逄扶郦郤璩郏宦暨夔厍勾訾乜蒯逯付占揭晋楚睢仉盘普刀卿门苑庹青冮令撒哈海木银铁尧赫尉鄢郐邸练辜敬雒麦帅泮呙衣闭寸宾苻仵官蹇矫亢逮漆奉虎卯弥檀鹿郇代
  阳丛商南栗谌楼豆况鲜战玉智朴芦励黑斯
  陳張劉黃吳鄭趙楊許鄧馮蘇葉蔣譚陸鍾韓羅謝賴龐蕭嚴魯盧莊聶馬孫
  缑麴綦撖佴笪禚揣苌妫琚剌缐
`)

export const COMPOUND_SURNAMES: ReadonlySet<string> = new Set(
  words(`
  欧阳 司马 上官 诸葛 夏侯 皇甫 尉迟 长孙 慕容 宇文 令狐 申屠 公孙 东方 独孤 南宫 西门 公冶 闻人
  鲜于 司徒 司空 端木 淳于 赫连 澹台 轩辕 钟离 万俟 濮阳 太叔 仲孙 公羊 亓官 司寇 闾丘 宗政 呼延 范姜 拓跋 纳兰 乐正 东郭 相里 漆雕 壤驷 公良 颛孙 梁丘 左丘 羊舌 公西 巫马 夹谷 第五 完颜 耶律
`),
)

/** A name with one of these is an organisation's. */
export const COMPANY_NAME_HINT = words(`
  公司 集团 银行 事务所 中心 医院 学校 大学 研究院 合作社 厂 店 协会 基金会
`)

/** What people leave out of a company's name, the longest first. */
export const COMPANY_SUFFIX = words(`
  集团股份有限公司 集团有限责任公司 股份有限公司 有限责任公司 集团有限公司 有限公司 集团公司 公司 集团
`)

/** By these, judgments call companies. */
export const COMPANY_ORDINALS = words('甲 乙 丙 丁 戊 己 庚 辛 壬 癸')

/** Never part of a person's name. */
export const NOT_IN_NAME = characters(`
  的了是在和与及或并等其该本此为被将从向对把给所者们诉称述说辩认悉则即且但因故由以已未应当不没无可能要会须得过着之另
  均亦又再却仍还否主持拒那这哪
`)

/** What may stand right after a person's name. */
export const NAME_FOLLOWER = characters(`
  与和及或对向给同之诉称说述辩认系为是在于年男女先的等并且但因则该其均应当将被自从到至有无已未亦又再却仍还须支主提
  起收要承履违签出确就表作可不没另依按据如经后前时即各号请交付退赔补办持否陈照把让跟替叫讲问也都只来去
`)

export function words(text: string): readonly string[] {
  return text.trim().split(/\s+/)
}

export function characters(text: string): ReadonlySet<string> {
  return new Set(text.replace(/\s/g, ''))
}

/** What stands behind the brand of a shop. */
export const SHOP =
  /^(?:[车茶粮布药鞋花商]行|[茶酒饭]楼|[饭酒书药茶花]店|[餐茶面宾饭旅]馆|药房|酒家|超市|餐厅|会所|诊所|民宿|客栈|农庄|山庄)$/
