// Whom the user has told is found however people call him, and each of these forms is one and the same party.

import { expect, test } from 'vitest'
import { beginPass, joinNames } from './beginPass'
import { maskTermsForNames, maskText } from './masking'
import { restoreText } from './restoring'

/**
 * An entry pairs the names that the user has told with a text and the exact text that may leave.
 * Whoever edits one has to count as the expected side does: people per surname (方某甲, 马某甲), people
 * without a known Chinese surname together (小甲, 小乙), organisations in one series whatever their
 * kind (甲超市, 乙林场, 丙店). Told names that the text uses count before found ones, in the order of told
 * rather than of the text: 苏阿婆 is told before 苏振业, so he is 苏某乙 although the text opens with him.
 */
const cases = [
  {
    why: 'what a company sells is nobody, a shop no person, and each of its ships has its number',
    told: ['赣州市沃丰农资有限公司', '重庆金山航运有限公司'],
    text: '领过沃丰“壮果灵”的社员说美容院叫颜如初，老板叫颜如玉。“金山166”轮撞了“海丰58”轮，“金山168”轮没事',
    masked: '领过甲公司“壮果灵”的社员说美容院叫丙公司，老板叫颜某甲。“乙公司166”轮撞了“【船号1】”轮，“乙公司168”轮没事',
  },
  {
    why: 'as PDFs copy characters, and as a scanner misreads them',
    told: ['方翠萍', '马平', '昆山泓泰建材有限公司'],
    text: '⽅翠萍诉⻢平，昆山泓泰建材有眼公司未到庭，昆山泓泰建村有限公司和昆山泓达建材有限公司担保',
    masked: '方某甲诉马某甲，甲公司未到庭，乙公司和丙公司担保',
  },
  {
    why: 'whoever lives on a farm, in a village or an estate that is a party has an address there',
    told: ['国营蓝洋岭农场', '桃源村村民委员会', '碧水湾小区业主委员会'],
    text: '原告住蓝洋岭农场六队14号，后来住桃源村三组12号。碧水湾8-1-302漏水，碧水湾3-1702的业主没交费',
    masked: '原告住甲农场【地址3】，后来住乙村【地址4】。丙小区【地址1】漏水，丙小区【地址2】的业主没交费',
  },
  {
    why: 'by his given name in the middle of a sentence, though it is a word too',
    told: ['俞建国', '俞建民', '赵太平', '李光明'],
    text: '三个孩子里建国管生产，建民管销售。建国以来都是这样，家姐也知道。前途一片光明，太平还欠两万',
    masked: '三个孩子里俞某甲管生产，俞某乙管销售。建国以来都是这样，家姐也知道。前途一片光明，赵某甲还欠两万',
  },
  {
    why: 'by a part of the given name, and by the surname alone',
    told: ['顾卫红', '马志强', '陆海涛'],
    text: '红红天天来。他们喊他强子。钱给了陆，和陆之间没有收条，后来陆续还了一些',
    masked: '顾某甲天天来。他们喊他马某甲。钱给了陆某甲，和陆某甲之间没有收条，后来陆续还了一些',
  },
  {
    why: 'in a chat a nickname that begins with a name is that name, and what somebody adds to his is nobody',
    told: ['舒象满', '向冬娥', '汪杰'],
    text: '满哥水电：在店里不\n冬娥窗帘布艺：在咧，满哥\n满哥水电：两万八呢\n冬娥窗帘布艺：莫急\n满哥水电：好\n冬娥窗帘布艺：好\n刘律师-郑州刑辩  21:20\n你先别签\n汪杰 21:22\n好的\n刘律师-郑州刑辩  21:25\n明天来',
    masked:
      '舒某甲：在店里不\n向某甲：在咧，舒某甲哥\n舒某甲：两万八呢\n向某甲：莫急\n舒某甲：好\n向某甲：好\n刘某甲律师-郑州刑辩  21:20\n你先别签\n汪某甲 21:22\n好的\n刘某甲律师-郑州刑辩  21:25\n明天来',
  },
  {
    why: 'without a surname where a screen name has none, and as 老曹 where it ends so',
    told: ['于淑清'],
    text: '云淡风轻 10:41\n谁家漏水\n跑单王老曹 10:42\n于淑清家\n云淡风轻 10:43\n曹哥你来看\n跑单王老曹 10:44\n我是曹二虎，不是修水管的',
    masked:
      '小甲 10:41\n谁家漏水\n曹某 10:42\n于某甲家\n小甲 10:43\n曹某哥你来看\n曹某 10:44\n我是曹某甲，不是修水管的',
  },
  {
    why: 'by the end of her name, also where a screen name begins like it',
    told: ['龚丽萍'],
    text: '萍水相逢 9:12\n萍姐真不是\n萍水相逢 9:15\n好',
    masked: '小甲 9:12\n龚某甲姐真不是\n小甲 9:15\n好',
  },
  {
    why: 'a shop that is called like what somebody may be',
    told: [],
    text: '没通知好邻居。现在好邻居超市的区域经理说他们有优先购买权',
    masked: '没通知甲超市。现在甲超市的区域经理说他们有优先购买权',
  },
  {
    why: 'who gives an opinion, but nobody where one is yet to be chosen',
    told: [],
    text: '双方协商选定司法鉴定中心，联系了三家司法鉴定所。甘孜明信司法鉴定所鉴定人郑楷出庭',
    masked: '双方协商选定司法鉴定中心，联系了三家司法鉴定所。甲所鉴定人郑某甲出庭',
  },
  {
    why: 'a doctor by his surname, but not a client whom he treats',
    told: ['何玉兰', '付红'],
    text: '何玉兰住院，何医生说要手术，石医生不同意。石慧是主治医师。缴费单拍照发小付。',
    masked: '何某甲住院，何某医生说要手术，石某医生不同意。石某甲是主治医师。缴费单拍照发付某甲。',
  },
  {
    why: 'in a shipping order, where neither its number nor a port is the firm',
    told: ['Ningbo Yunzhen Housewares Co., Ltd.'],
    text: 'BOOKING NO.: 47, FOB NINGBO, NINGBO YUNZHEN HOUSEWARES CO., LTD. AND NORDKAI SPEDITION KG (Yunzhen has an office in Suzhou)',
    masked: 'BOOKING NO.: 47, FOB NINGBO, 甲公司 AND 乙公司 (甲公司 has an office in Suzhou)',
  },
  {
    why: 'an address leaves whole, also where a party is called like a part of it',
    told: ['诸暨大唐袜业有限公司'],
    text: '住诸暨市大唐街道轻纺路15号2幢，大唐欠他钱',
    masked: '住【地址1】，甲公司欠他钱',
  },
  {
    why: 'and where an estate in it is called like a firm, but not over who is there',
    told: ['苏州恒泰置业有限公司', '王伟'],
    text: '住苏州市相城区阳澄路88号恒泰花园3栋201室，恒泰欠款。阳澄路88号王伟家3楼漏水',
    masked: '住【地址1】，甲公司欠款。【地址2】王某甲家3楼漏水',
  },
  {
    why: 'one home has one label, also without its town, unless two towns have such a house',
    told: ['王伟'],
    text: '王伟住南京市鼓楼区中山路10号，在中山路10号开店。李某住昆山市玉山镇前进路5号，王某住合肥市蜀山区前进路5号，前进路5号漏水',
    masked: '王某甲住【地址1】，在【地址1】开店。李某住【地址2】，王某住【地址3】，【地址4】漏水',
  },
  {
    why: 'flats in a list, pages of evidence, a room of the police and the sex in a household book',
    told: ['仝改梅'],
    text: '2. 涂师傅 5-1-204 13800138000\n│EMS回单│151-154│章贡分局执法办案中心3号讯问室\n姓名 仝改梅 | 户主 | 女\n姓名 仝雨桐 | 孙女 | 女',
    masked:
      '2. 涂某甲师傅 【地址1】 【手机号1】\n│EMS回单│151-154│章贡分局执法办案中心3号讯问室\n姓名 仝某甲 | 户主 | 女\n姓名 仝某乙 | 孙女 | 女',
  },
  {
    why: 'in letters',
    told: ['赵文斌', '宁波凯锐泵业有限公司'],
    text: 'Dear Mr. Zhao, Kairui has to pay. Ningbo Kairui Pump Co., Ltd. 由Zhao Wenbin（Kevin Zhao）签字，Kevin不认',
    masked: 'Dear Mr. 赵某甲, 甲公司 has to pay. 甲公司 由赵某甲（赵某甲）签字，赵某甲不认',
  },
  {
    why: 'in small letters, in the name of a file, behind an English word, and with a brand in any case',
    told: ['熊黛林', '昆山ABT自动化设备有限公司'],
    text: 'Between Xiong Dailin and ABT. dailin说abt公司不认，xiongdailin.pdf发给Xiong总了。We do it, and a bear is about.',
    masked: 'Between 熊某甲 and 甲公司. 熊某甲说甲公司不认，熊某甲.pdf发给熊某甲总了。We do it, and a bear is about.',
  },
  {
    why: 'in the letters of Hong Kong, and by an English name that sounds like the Chinese one',
    told: ['余美玲', '陈志明', '何凯文', '王海龙'],
    text: 'MEI LING YEE签字，Mei Ling是余美玲。Dear Mr. Chan, 陈志明即Chan Chi Ming，Peter Chan是律师。Kevin不承认，Helen说王海龙在',
    masked: '余某甲签字，余某甲是余某甲。Dear Mr. 陈某甲, 陈某甲即陈某甲，小甲是律师。何某甲不承认，小乙说王某甲在',
  },
  {
    why: 'a letter to somebody who is known by his surname alone, and a foreigner with his first name',
    told: [],
    text: '虞总说可以。Dear Mr Yu, 老板是德国人Hans Becker，Becker先生不在',
    masked: '虞某甲总说可以。Dear Mr 虞某甲, 老板是德国人小甲，小甲先生不在',
  },
  {
    why: 'one person by several names in letters, and by the Chinese one that the text tells',
    told: [],
    text: 'From: Matthias Brandl\nTo: Kenji Morita\nDear Morita-san, Leo (陆一帆, his manager) and Tony 黄(台干) agree.\nM. Brandl\n\nTony说Leo不来',
    masked:
      'From: 小甲\nTo: 小乙\nDear 小乙-san, 陆某甲 (陆某甲, his manager) and 黄某甲(台干) agree.\n小甲\n\n黄某甲说陆某甲不来',
  },
  {
    why: 'a post joined with a name, a firm of another land, and places that are nobody',
    told: [],
    text: '通知是HRVivian发的，Vivian不认。客户最大的是希腊Petrakos Marine，占收入38%。外商Bicicletas Tunjuelo S.A.S.未付款。Norway和中国都是缔约国',
    masked: '通知是HR小甲发的，小甲不认。客户最大的是希腊甲公司，占收入38%。外商乙公司未付款。Norway和中国都是缔约国',
  },
  {
    why: 'a foreign firm by its own name, and a man beside the firm that is called like him',
    told: ['克罗茨巴赫传动技术（太仓）有限公司', 'Hartwig & Söhne GmbH'],
    text: 'And does Kreuzbach Taicang have to report? 采购总监Jürgen Hartwig签署，Hartwig先生说Hartwig公司不赔',
    masked: 'And does 甲公司 have to report? 采购总监小甲签署，小甲先生说乙公司不赔',
  },
  {
    why: 'a foreigner and his firm by the sound of their names in Chinese, but no other who sounds a little like them',
    told: ['Kestrelholm Maritime AS', 'Casa Ribalta Têxteis Lda', '伦巴新能源（苏州）有限公司'],
    text: '我司凯斯特霍姆海运公司，里巴尔塔公司的总经理Duarte Ribalta。Stavros Kalligeris签字，船长斯塔夫罗斯·卡利耶里斯不认。史密斯公司告Smithson Ltd。But Rumba does not accept',
    masked: '我司甲公司，乙公司的总经理小乙。小甲签字，船长小甲不认。丁公司告戊公司。But 丙公司 does not accept',
  },
  {
    why: 'who writes a mail calls somebody else 庄总, a Chinese firm is no Holdings, and a date is nobody, whoever is called May',
    told: [
      '潮州瑞陶居陶瓷制作有限公司',
      'Al Noor Homeware Trading LLC',
      '成都维锐达医疗器械有限公司',
      '西安羚跃数据科技有限公司',
    ],
    text: 'From: Vivian Zhuang\nCc: 庄总\n\n庄总和阿May很火。AlNoor_damage.zip要看，不要写Verida。协议是跟开曼的Lingyue Holdings签的，羚跃公司不认。\n庄薇薇\n\nDear Vivian,\n\nPlease ask Mr. Zhuang. May is out until 16 May 2024.',
    masked:
      'From: 庄某甲\nCc: 庄某总\n\n庄某总和小甲很火。甲公司_damage.zip要看，不要写乙公司。协议是跟开曼的丁公司签的，丙公司不认。\n庄某甲\n\nDear 庄某甲,\n\nPlease ask Mr. 庄某. 小甲 is out until 16 May 2024.',
  },
  {
    why: 'a rare given name that the text tells elsewhere, and who has two names in one line',
    told: [],
    text: '她妈叫逯改转，打了个条。他表弟雷军社29岁，去年军社在兴平自己搞了个厂。珠帘和屏风，Pastorino一分尾款都没付。\nKenny Lang 郎: 正本\n郎启航，你解释清楚。郎经理不认',
    masked:
      '她妈叫逯某甲，打了个条。他表弟雷某甲29岁，去年雷某甲在兴平自己搞了个厂。珠帘和屏风，甲公司一分尾款都没付。\n郎某甲: 正本\n郎某甲，你解释清楚。郎某经理不认',
  },
  {
    why: 'a firm by the name that the text gives it in another language',
    told: ['Sidhu Brothers Agro Pvt. Ltd.', '晨曦贸易有限公司'],
    text: '在Sidhu Brothers Agro Pvt. Ltd.（下称“西杜兄弟”）任职，西杜兄弟没付。晨曦贸易有限公司（英文名称：Golden Dawn Trading Ltd）没付',
    masked: '在甲公司（下称“甲公司”）任职，甲公司没付。乙公司（英文名称：乙公司）没付',
  },
  {
    why: 'a word in an English letter is no surname',
    told: ['何伟'],
    text: 'Mr. Smith said he would pay. But He did not',
    masked: 'Mr. 小甲 said he would pay. But He did not',
  },
  {
    why: 'whoever bears a name that famous people have, or a form of address that is in dictionaries',
    told: ['周庆华'],
    text: '李娜说钱是王平拿走的，老周不知道。修的人是丛师傅',
    masked: '李某甲说钱是王某甲拿走的，周某甲不知道。修的人是丛某甲师傅',
  },
  {
    why: 'in a chat also by a word, and behind the number of a flat',
    told: ['沈玉兰'],
    text: '梅子🌸 20:14\n漏水了\n1303大熊 20:15\n我看看\n梅子🌸 20:16\n快点\n1303大熊 20:17\n来了',
    masked: '小甲🌸 20:14\n漏水了\n1303小乙 20:15\n我看看\n小甲🌸 20:16\n快点\n1303小乙 20:17\n来了',
  },
  {
    why: 'whoever writes again and again, by a whole sentence too, but no label and no role',
    told: [],
    text: '月是故乡明 06:15\n发了吗\n客服 06:16\n查一下\n月是故乡明 06:17\n还没有\n原代：有异议。\n备注：无\n原代：没有了。\n备注：无\n原代：好\n备注：无',
    masked:
      '小甲 06:15\n发了吗\n客服 06:16\n查一下\n小甲 06:17\n还没有\n原代：有异议。\n备注：无\n原代：没有了。\n备注：无\n原代：好\n备注：无',
  },
  {
    why: 'whoever writes on the line of his message, once among others, or tells his town too',
    told: ['宗自强'],
    text: '追风的果蝇 21:03 在吗\n曲阳老相 21:04 在\n追风的果蝇 21:05 能换吗\n曲阳老相 21:06 能\n鼹鼠 21:07 我也要\n自强-种三七 21:08 老相骗人',
    masked:
      '小乙 21:03 在吗\n相某 21:04 在\n小乙 21:05 能换吗\n相某 21:06 能\n小甲 21:07 我也要\n宗某甲-种三七 21:08 老相某骗人',
  },
  {
    why: 'no entry of a timetable or of a log is somebody who writes',
    told: [],
    text: '签到 9:00 大厅\n会议 10:00 三楼\n签到 13:00 大厅\n会议 14:00 三楼\n晚餐 18:00 一楼\n\n登录 2024-03-01 08:00:12\n退出 2024-03-01 09:00:12\n登录 2024-03-02 08:00:12\n退出 2024-03-02 09:00:12',
    masked:
      '签到 9:00 大厅\n会议 10:00 三楼\n签到 13:00 大厅\n会议 14:00 三楼\n晚餐 18:00 一楼\n\n登录 2024-03-01 08:00:12\n退出 2024-03-01 09:00:12\n登录 2024-03-02 08:00:12\n退出 2024-03-02 09:00:12',
  },
  {
    why: 'by a nickname in quotes, and who that is, but no word that is quoted',
    told: [],
    text: '一个叫“春日迟迟”的，说到了。“春日迟迟”叫韩春。“草原雄鹰”即被告副总巴特尔。“香客”说“跟着走”，“香客”又说“搞了八千”。“通知”说：停水，一种叫“白条”的，分期',
    masked:
      '一个叫“韩某甲”的，说到了。“韩某甲”叫韩某甲。“小甲”即被告副总小甲。“小乙”说“跟着走”，“小乙”又说“搞了八千”。“通知”说：停水，一种叫“白条”的，分期',
  },
  {
    why: 'foreign names, and Chinese ones in letters',
    told: [],
    text: 'Lily安排的，阿Ken付款。Zhang Wei 在 Hong Kong 签字',
    masked: '小甲安排的，小乙付款。小丙 在 Hong Kong 签字',
  },
  {
    why: 'a mother behind her child, and of father and son neither',
    told: ['蒲国忠'],
    text: '刘晓娟（崔子墨）和崔妈妈都在。小蒲说是老蒲给的',
    masked: '刘某甲（崔某甲）和崔某妈妈都在。小蒲某说是老蒲某给的',
  },
  {
    why: 'Yi names that begin alike are no nickname that both share',
    told: ['阿苦尔布', '阿苦依伍', '阿余木呷', '阿余尔哈'],
    text: '阿苦依伍跟着爷爷阿苦尔布，尔布六十九了。阿余木呷告阿余尔哈，阿苏木呷和阿苏拉铁没来',
    masked: '阿某乙跟着爷爷阿某甲，阿某甲六十九了。阿某丙告阿某丁，阿某己和阿某戊没来',
  },
  {
    why: 'who the text says that he is, also where a brother has his surname',
    told: [],
    text: '小郑跟我说二十八万。小郑就是他会计郑淑兰。奚伟签的。不对，是他弟奚强。老奚现在电话不接',
    masked: '小郑某跟我说二十八万。小郑某就是他会计郑某甲。奚某甲签的。不对，是他弟奚某乙。老奚某现在电话不接',
  },
  {
    why: 'and whose name is half remembered',
    told: [],
    text: '芮总，女的，芮雪还是芮雪莲？查工商。领班叫罗什么兴，后来查到叫罗永兴。',
    masked: '芮某总，女的，芮某甲还是芮某甲？查工商。领班叫罗某甲，后来查到叫罗某甲。',
  },
  {
    why: 'also where nothing else tells of him, and 付什么 asks',
    told: [],
    text: '叫郗什么阳吧我回头问问，有个姓包的经理，叫包什么鹏。你应付什么利息？他安什么心',
    masked: '叫郗某甲吧我回头问问，有个姓包的经理，叫包某甲。你应付什么利息？他安什么心',
  },
  {
    why: 'a hospital without what is done there, and a firm without the day before it',
    told: [],
    text: '在大连同济骨科医院行保守治疗。By Friday, Ningbo Hengjing Import & Export Co., Ltd. will pay. However, Smith & Jones LLP refused.',
    masked: '在丙医院行保守治疗。By Friday, 甲公司 will pay. However, 乙公司 refused.',
  },
  {
    why: 'nor does it leave how his name is written',
    told: ['冷沐瑶', '海富冰厂'],
    text: '冷沐瑶对吧 对头 沐浴的沐 瑶池的瑶，寒冷的冷。我叫蓬勃，就是蓬勃发展那两个字。欠海富冰厂的冰钱，红旗的红',
    masked: '冷某甲对吧 对头 【写法1】 【写法2】，寒冷的冷。我叫蓬某甲，就是【写法3】那两个字。欠甲厂的冰钱，红旗的红',
  },
  {
    why: 'what is told of a firm is no part of its name',
    told: [],
    text: '约9吨系客户抚顺石化机修来料加工，有来料单',
    masked: '约9吨系客户甲公司来料加工，有来料单',
  },
  {
    why: 'nor is how it is managed',
    told: ['杭州千禾餐饮管理有限公司'],
    text: '问下千禾管理制度怎么办，千禾管理层说团队换了',
    masked: '问下甲公司管理制度怎么办，甲公司管理层说团队换了',
  },
  {
    why: 'a sum above a firm is no part of its name either',
    told: [],
    text: '今欠材料款共计人民币壹拾贰万元整，定于年底付清120000\n江阴汇川达机械制造有限公司（章）',
    masked: '今欠材料款共计人民币壹拾贰万元整，定于年底付清120000\n甲公司（章）',
  },
  {
    why: 'the other writing of a name as another, where the text speaks of it',
    told: ['柯善友', '沙学文', '詹小磊'],
    text: '户口本上是柯善友，身份证上是柯善有，老柯着急。条子写成“沙雪文”了。沙学文收到了。詹小磊来了。占小磊没签',
    masked: '户口本上是柯某甲，身份证上是柯某乙，老柯某着急。条子写成“沙某乙”了。沙某甲收到了。詹某甲来了。詹某甲没签',
  },
  {
    why: 'and whose surname has changed by his given name',
    told: [],
    text: '计桂珍送给闵家，现名闵桂珍。桂珍同意',
    masked: '计某甲送给闵家，现名闵某甲。计某甲同意',
  },
  {
    why: 'a surname alone that may be either of two is one person all the same',
    told: ['喻国柱', '喻红'],
    text: '喻国柱把房子给喻红。喻不同意，喻说要平分',
    masked: '喻某甲把房子给喻某乙。喻某不同意，喻某说要平分',
  },
  {
    why: 'by a title that is cut out of a term or stands behind 和, and by the surname before a share',
    told: ['查文斌', '和丽珍', '毕文涛', '向宏'],
    text: '查工和我们签了两年。和孃孃想把院子收回来，和老板谈了三次。毕文涛和向宏闹翻了：毕占51%，向占49%',
    masked:
      '查某甲工和我们签了两年。和某甲孃孃想把院子收回来，和老板谈了三次。毕某甲和向某甲闹翻了：毕某占51%，向某占49%',
  },
  {
    why: 'as relatives and neighbours are called in the provinces, and Mrs Chen is no Mr Chen',
    told: ['谷香云', '余宗炳', '陈多福', '陈志明', '韩贵生'],
    text: '谷娭毑不搬，宗炳公不签，福老弟不认。陈志明和陈太唔肯。羊毛老韩拉走了',
    masked: '谷某甲娭毑不搬，余某甲公不签，陈某甲老弟不认。陈某乙和陈某太唔肯。羊毛韩某甲拉走了',
  },
  {
    why: 'a son who asks his mother',
    told: [],
    text: '顾玉芳委托其子顾磊到会。小顾说要回去问过母亲',
    masked: '顾某甲委托其子顾某乙到会。小顾某说要回去问过母亲',
  },
  {
    why: 'by one character below a letter that names her nowhere else',
    told: ['王小翠', '王亚男'],
    text: '性别\n男\n2001年\n妈，钱在抽屉里。\n\n　　翠\n5月1日',
    masked: '性别\n男\n2001年\n妈，钱在抽屉里。\n\n　　王某甲\n5月1日',
  },
  {
    why: 'whoever is spoken to is not whom the letter speaks of, and no year takes the end of a name',
    told: ['敖丽娜', '方志强'],
    text: '丽娜姐，敖总那边你去说。\n方总，你跟志强说一声，树是他爹普正发九几年种的',
    masked: '敖某甲姐，敖某总那边你去说。\n方某总，你跟方某甲说一声，树是他爹普某甲九几年种的',
  },
  {
    why: 'a father whom the text calls so behind his name, two sisters of whom one is older, and a Cantonese Mister',
    told: ['沈国栋', '沈鹏', '秦淑珍', '庄永耀'],
    text: '沈国栋是沈鹏的父亲。老沈欠款，小沈担保。秦淑珍签了，秦大姐和秦二姐没签。1月庄生来番禺，庄永耀生来耳背',
    masked:
      '沈某甲是沈某乙的父亲。老沈某欠款，小沈某担保。秦某甲签了，秦某大姐和秦某二姐没签。1月庄某生来番禺，庄某甲生来耳背',
  },
  {
    why: 'of two who speak to each other none is the client for sure, and no sign of dialect belongs to a name',
    told: ['王建国', '翟广发', '冼志强'],
    text: '王建国欠我钱，老王说王总没来。是老翟踩了尾巴，翟广发。冼志强在，冼生冼太都签咗',
    masked: '王某甲欠我钱，老王某说王某总没来。是老翟某踩了尾巴，翟某甲。冼某甲在，冼某生冼某太都签咗',
  },
  {
    why: 'nobody in a question of law',
    told: [],
    text: '客户公司把活给了没资质的包工队，小贷公司起诉一人公司，商家要赔多少？工伤保险材料交给谁',
    masked: '客户公司把活给了没资质的包工队，小贷公司起诉一人公司，商家要赔多少？工伤保险材料交给谁',
  },
  {
    why: 'who writes on a platform, but no feature of it',
    told: [],
    text: '用户“一颗柠檬糖”，微信名叫石头不会飞，昵称“老婆我错了”。账号“注销”功能，昵称是否受保护，微信名不同的账号',
    masked: '用户“小甲”，微信名叫小乙，昵称“小乙”。账号“注销”功能，昵称是否受保护，微信名不同的账号',
  },
  {
    why: 'by a foreign name that somebody wrote down otherwise',
    told: ['阿依古丽·买买提'],
    text: '判决书写成“阿衣古丽.买买提”，应为阿依古丽•买买提',
    masked: '判决书写成“阿某甲”，应为阿某甲',
  },
  {
    why: 'a brand that is a word, where somebody is meant',
    told: ['广州市百川门窗有限公司', '上海远景科技有限公司'],
    text: '小敏(百川财务)：百川欠我们货款。公司的远景规划很好',
    masked: '小甲(甲公司财务)：甲公司欠我们货款。公司的远景规划很好',
  },
  {
    why: 'by the number among its sisters, or by a later word of the name',
    told: ['中宏建设集团第六工程有限公司', '喀什丝路驼铃运输有限公司'],
    text: '中宏六公司和六公司都没付，驼铃公司也没付',
    masked: '甲公司和甲公司都没付，乙公司也没付',
  },
  {
    why: 'the client, whoever else has his surname',
    told: ['贾宏伟', '次仁旺堆'],
    text: '老贾的儿子贾梓轩(小名豆豆)归女方，贾名下的车归男方。旺堆和扎西去要过，次仁不认',
    masked: '老贾某的儿子贾某甲(小名贾某甲)归女方，贾某名下的车归男方。次某甲和小甲去要过，次某甲不认',
  },
  {
    why: 'the text itself says that both names are one party',
    told: ['邓子涵', '亮程贸易（香港）有限公司'],
    text: '女儿邓子涵，小名糖糖；糖糖在上学。黎嘉欣女士 (Karen Lai)。亮程贸易（香港）有限公司 (Brightlane Trading Limited)',
    masked: '女儿邓某甲，小名邓某甲；邓某甲在上学。黎某甲女士 (黎某甲)。甲公司 (甲公司)',
  },
  {
    why: 'a company with the given name of its owner, and a party that a column calls by its brand',
    told: ['浙江天衡纺织有限公司', '河北卓远钢结构有限公司'],
    text: '天衡纺织的法定代表人冯天衡。天衡的货扣着。付款人：卓远，卓远钢构',
    masked: '甲公司的法定代表人冯某甲。甲公司的货扣着。付款人：乙公司，乙公司',
  },
  {
    why: 'by a flag, by its trade mark, by the end of its trade, and by who works there',
    told: [
      '宁波米字旗集装箱有限公司',
      '蚌埠市光明电炉灶具有限公司',
      '秦皇岛市海港区渔叔家常菜馆',
      '乌鲁木齐天山驿旅行社有限公司',
    ],
    text: '米字旗仓库已签收。光明灶具的商标“皖焰”还有效。他在渔叔菜馆吃饭。联系人：天山驿计调 小巫',
    masked: '甲公司仓库已签收。乙公司的商标“乙公司”还有效。他在丙店吃饭。联系人：丁公司计调 巫某甲',
  },
  {
    why: 'no body that each estate has',
    told: ['南涧县开元佳苑业主大会筹备组'],
    text: '根据《业主大会和业主委员会指导规则》，与筹备组联系。\n\n开元佳苑业主大会筹备组',
    masked: '根据《业主大会和业主委员会指导规则》，与筹备组联系。\n\n甲公司',
  },
  {
    why: 'no word of the sentence goes with it',
    told: [],
    text: '我跟丽水那个博雅礼品公司签的单子。在夏河县为甘肃牧安围栏工程有限公司安装。车登记在重庆老码头火锅店名下',
    masked: '我跟丽水那个甲公司签的单子。在夏河县为乙公司安装。车登记在丙店名下',
  },
  {
    why: 'an insurer only where he is a party, and the number of a letter whole',
    told: [],
    text: '保险人：中国人民财产保险股份有限公司泾阳支公司\n广东崇简律师事务所\n（2024）崇简函字第041号',
    masked: '保险人：中国人民财产保险股份有限公司泾阳支公司\n甲事务所\n【编号1】',
  },
  {
    why: 'no guess takes a character to the short name of a known company',
    told: ['杭州澜圃供应链管理有限公司'],
    text: '2018年9月3日入职澜圃公司，何丽华主持，何调解员说',
    masked: '2018年9月3日入职甲公司，何某甲主持，何某调解员说',
  },
  {
    why: 'whoever is listed beside the only one of his surname is somebody else',
    told: ['刘建国'],
    text: '刘建国、刘总都来了',
    masked: '刘某甲、刘某总都来了',
  },
  {
    why: 'abroad by the first name or the last',
    told: [],
    text: 'Kevin Doyle签的字，后来Kevin又说没签，Doyle先生不认',
    masked: '小甲签的字，后来小甲又说没签，小甲先生不认',
  },
  {
    why: 'a father is no daughter, though he alone is called so',
    told: [],
    text: '邻居老戴的狗咬了人，老戴答应赔，后来他女儿戴晓岚不认账',
    masked: '邻居老戴某的狗咬了人，老戴某答应赔，后来他女儿戴某甲不认账',
  },
  {
    why: 'by what he says of himself, by his papers and by his mail address',
    told: ['庄毅', '王芳'],
    text: 'Amy姐：我是负责人洪美玲。\n小李：我是王芳的老公。\n设计师Kevin（合同上叫何凯文）和Amy姐都在。庄毅 <eric.zhuang@lantu.cn>\nDear Eric,',
    masked:
      '洪某甲：我是负责人洪某甲。\n李某甲：我是王某甲的老公。\n设计师何某甲（合同上叫何某甲）和洪某甲都在。庄某甲 <【邮箱1】>\nDear 庄某甲,',
  },
  {
    why: 'whose father somebody is, he is not',
    told: ['佟磊'],
    text: '佟磊不回家，他爸老佟头来闹，小佟躲着。孙鹏是小孙，他爹孙长河才是老孙',
    masked: '佟某甲不回家，他爸老佟某头来闹，小佟某躲着。孙某甲是小孙某，他爹孙某乙才是老孙某',
  },
  {
    why: 'whoever joins 刘总 is somebody else, unless the text says that both are one',
    told: ['刘志远', '刘洋', '张敏'],
    text: '刘总不还押金，刘洋只是在场的会计。张经理让张敏签字。窦总（窦建勋）欠五万，借条上签的是窦建勋。老葛摔了，我要起诉葛永昌。孙律师，我叫孙丽，',
    masked:
      '刘某总不还押金，刘某甲只是在场的会计。张某经理让张某甲签字。窦某甲总（窦某甲）欠五万，借条上签的是窦某甲。老葛某摔了，我要起诉葛某甲。孙某律师，我叫孙某甲，',
  },
  {
    why: 'by what he is: the boss, the village’s secretary, but no doctor who treats him',
    told: ['王建国', '王丽', '郝建军', '陈国强'],
    text: '王建国是老板，王丽是会计。王总说没钱。郝建军系某村村支书，郝书记收了钱。陈国强住院，陈医生说要手术',
    masked:
      '王某甲是老板，王某乙是会计。王某总说没钱。郝某甲系某村村支书，郝某书记收了钱。陈某甲住院，陈某医生说要手术',
  },
  {
    why: 'a given name as somebody heard it, but not that of his brother',
    told: ['黄建军', '司马光辉', '郎喜奎'],
    text: '黄建军没来，让建均明天签字。司马光辉来了，光惠说钱还了。郎喜奎是老大，喜奎和喜魁都在',
    masked: '黄某甲没来，让黄某甲明天签字。司马某甲来了，司马某甲说钱还了。郎某甲是老大，郎某甲和小甲都在',
  },
  {
    why: 'a man is no daughter, and a fee no lawyer',
    told: ['黄志明', '黄晓雯', '詹姆斯·威尔逊'],
    text: '黄志明带女儿黄晓雯出游，黄先生要求退款，不想花律师费。威尔逊的护照丢了',
    masked: '黄某甲带女儿黄某乙出游，黄某先生要求退款，不想花律师费。詹某甲的护照丢了',
  },
  {
    why: 'an authority, an estate with its owners, and goods that sound like names',
    told: ['合肥市庐阳区城市管理局', '万寿花园业主委员会', '深圳市星链科技有限公司', '兰州西北兴业混凝土有限公司'],
    text: '庐阳城管局要求万寿花园业委会拆除。星链在亚马逊上卖货，他开着雷克萨斯沿308国道来，请兴业派人，欠包装厂的钱',
    masked:
      '甲城市管理局要求乙小区业委会拆除。丙公司在亚马逊上卖货，他开着雷克萨斯沿308国道来，请丁公司派人，欠包装厂的钱',
  },
  {
    why: 'who insures, lends and governs is known by his short name',
    told: ['中国太平洋财产保险股份有限公司上海分公司', '霞浦县农村信用合作联社', '神木市麻家塔村村民委员会'],
    text: '太保上海分公司拒赔，他去霞浦农信社贷款。麻家塔村村民找麻家塔村委会，要在镇上开一家粮油店',
    masked: '甲保险公司拒赔，他去乙信用社贷款。丙村村民找丙村委会，要在镇上开一家粮油店',
  },
  {
    why: 'a restaurant and a builder are no authorities, a round of money no ship, and whose car it is counts',
    told: ['海港餐厅', '中铁十四局', '深圳市鼎川科技有限公司'],
    text: '海港餐厅和中铁十四局投了鼎川3轮融资。“海达6”轮是鼎川的。李明驾驶王强的车来',
    masked: '甲餐厅和乙公司投了丙公司3轮融资。“【船号1】”轮是丙公司的。李某甲驾驶王某甲的车来',
  },
  {
    why: 'hospitals, patrols, builders and carriers as everybody shortens them',
    told: [
      '西安交通大学第二附属医院',
      '湖南省高速公路交通警察局怀化支队',
      '浙江省第五建筑安装集团有限公司',
      '中国移动通信集团河南有限公司周口分公司',
    ],
    text: '西安交大二附院和怀化支队都没回，浙五建包了周口移动的楼，邵阳支队不管',
    masked: '甲医院和乙交通警察局都没回，丙公司包了丁公司的楼，邵阳支队不管',
  },
  {
    why: 'institutions by whatever their names allow, and as what they are',
    told: [
      '四川省农业科学院',
      '上海交通大学',
      '衡阳市第三人民医院',
      '沧州市妇幼保健院',
      '石家庄市第四十二中学',
      '中山大学附属第五医院',
      '银川市兴庆区综合执法局',
      '韶关市生态环境局翁源分局',
      '中国农业银行股份有限公司临沂兰山支行',
    ],
    text: '省农科院和交大发了函，市三医院没回，孩子生在沧州妇幼，在42中读书，中大五院看过。车被兴庆城管拖走，翁源环保局罚了他，兰山支行不赔',
    masked:
      '甲研究院和乙大学发了函，丙医院没回，孩子生在丁保健院，在戊中学读书，己医院看过。车被庚综合执法局拖走，辛生态环境局罚了他，壬银行不赔',
  },
  {
    why: 'but no other institution, though it has nearly the same name',
    told: ['中国农业大学', '广西民族大学', '蚌埠市蚌山区教育局', '成都市武侯区市场监督管理局', '云州外国语学校'],
    text: '农大没付款，南京农大也没付。民大扣了钱，广西大学没扣。蚌山教育局罚了他，蚌埠市教育局不管，武侯市监局也罚，锦江区市监局不罚。他去了云州一中',
    masked:
      '甲大学没付款，南京农大也没付。乙大学扣了钱，广西大学没扣。丙教育局罚了他，蚌埠市教育局不管，丁市场监督管理局也罚，锦江区市监局不罚。他去了云州一中',
  },
  {
    why: 'a firm with the last word as people cut it',
    told: [
      '惠州市骁骏汽车租赁有限公司',
      '深圳市卓芯微电子有限公司',
      '鞍山钢友耐火材料有限公司',
      '烟台海阳里葡萄酒有限公司',
    ],
    text: '骁骏租车的车，卓芯微向钢友耐材下单，海阳里酒业付款',
    masked: '甲公司的车，乙公司向丙公司下单，丁公司付款',
  },
  {
    why: 'in a family each by his own name, and of a family, a sum or a surname nobody',
    told: ['夏竹', '沈国良', '洪满妹', '闻建国', '裘伟民'],
    text: '连城：竹子，先借我两万。国良说妹妹国英拿了折子，满妹在长沙。闻建国跟着老闻长大，闻家兄弟都在。占总人数的14%，今借裘哥叁万元，楼上姓钮的不认',
    masked:
      '连某甲：夏某甲，先借我两万。沈某甲说妹妹小甲拿了折子，洪某甲在长沙。闻某甲跟着老闻某长大，闻家兄弟都在。占总人数的14%，今借裘某甲哥叁万元，楼上姓钮的不认',
  },
  {
    why: 'schools, banks and offices in figures, with their town, or with half of their words',
    told: [
      '郑州市第四十七高级中学',
      '中国工商银行股份有限公司佛山南海支行',
      '重庆市渝北区住房和城乡建设委员会',
      '国网湖南省电力有限公司衡阳供电分公司',
      '哈尔滨工业大学',
      '清华大学',
    ],
    text: '郑州47中和四十七中都不赔，工行南海说有录像，渝北住建委没回，国网衡阳供电公司的线路，哈工大和清华不回信，专利权人变更为清华大学',
    masked:
      '甲中学和甲中学都不赔，乙银行说有录像，丙住房和城乡建设委员会没回，丁公司的线路，戊大学和己大学不回信，专利权人变更为己大学',
  },
  {
    why: 'by two characters of their names, unless the second belongs to the next word',
    told: ['南京市第一中学', '海南航空控股股份有限公司', '武汉大学'],
    text: '他在一中上学，一中午没吃饭，一中学生都走了。海航班机晚点，船在海航行。他在武大读书，武大会处理',
    masked: '他在甲中学上学，一中午没吃饭，甲中学学生都走了。乙公司班机晚点，船在海航行。他在丙大学读书，丙大学会处理',
  },
  {
    why: 'by a nickname that sounds like a firm, and by a name that is a word beside another',
    told: ['贺兰', '马上峰', '金鑫', '杨柳'],
    text: '您太太贺兰女士来过，我跟上峰说了。金鑫没写作业，鑫鑫的老师找过他，杨柳签了字，柳柳却说没有',
    masked: '您太太贺某甲女士来过，我跟马某甲说了。金某甲没写作业，金某甲的老师找过他，杨某甲签了字，杨某甲却说没有',
  },
  {
    why: 'and no word beside the name goes with it, nor is a hospital a home',
    told: ['苏阿婆', '苏振业', '海南航空控股股份有限公司', '杭州明康医疗器械有限公司'],
    text: '苏振业撞了苏阿婆，她住沈阳市骨科医院。要求海航和明康老板道歉。有家供应链公司也来了\n助理：严重吗',
    masked: '苏某乙撞了苏某甲，她住沈阳市骨科医院。要求甲公司和乙公司老板道歉。有家供应链公司也来了\n助理：严重吗',
  },
  {
    why: 'by the surname and a word, which are no second name',
    told: ['葛明亮'],
    text: '葛明亮来所。出借人是葛老婆。见证人葛电话不通。证人葛到庭。由葛管理。葛师说了。他弟弟葛强没来',
    masked: '葛某甲来所。出借人是葛某老婆。见证人葛某电话不通。证人葛某到庭。由葛某管理。葛某师说了。他弟弟葛某乙没来',
  },
  {
    why: 'the surname and a word that may tell of either of two, as somebody',
    told: ['葛明亮', '葛强'],
    text: '葛明亮、葛强都是股东。葛老婆不同意',
    masked: '葛某甲、葛某乙都是股东。葛某丙不同意',
  },
  {
    why: 'by the surname alone too, if only one whom the user has told has it, but no lawyer',
    told: ['戴文斌'],
    text: '戴总，刚才电话里说的我记了。戴律师也来了',
    masked: '戴某总，刚才电话里说的我记了。戴某律师也来了',
  },
  {
    why: 'of a family nobody gets the name of another',
    told: ['丁传福', '丁晓玲', '叶子', '叶青'],
    text: '老丁骑三轮去赶集，晓玲在医院陪了四十天。叶子的妈妈叶青也来了。唐丽的爸爸唐德全摔伤，唐老先生住院了',
    masked:
      '老丁某骑三轮去赶集，丁某甲在医院陪了四十天。小甲的妈妈叶某甲也来了。唐某甲的爸爸唐某乙摔伤，唐某老先生住院了',
  },
  {
    why: 'a short name with as much of the whole one as the text has',
    told: ['上海申通联合物资有限公司', '兰州西固石化设备安装公司', '青海昆仑新能源有限公司'],
    text: '西固安装公司说申联物资没付款，昆仑的电站也停了',
    masked: '乙公司说甲公司没付款，丙公司的电站也停了',
  },
  {
    why: 'by names that are towns or numbers too, and no ship, estate or sentence',
    told: ['向老三', '何建平', '福安汽车租赁部'],
    text: '老三说现在建平不认了，车是从福安租来的，合同在建德签的。会计刘姐说老板换人了，“江畔名邸”二期停工，“长江之梦”号在修',
    masked:
      '向某甲说现在何某甲不认了，车是从甲公司租来的，合同在建德签的。会计刘某甲姐说老板换人了，“江畔名邸”二期停工，“长江之梦”号在修',
  },
  {
    why: 'a known firm with the words behind it, which are no part of another firm',
    told: ['昆山泓泰物流有限公司'],
    text: '泓泰劳务合同没签，泓泰子公司投资了两百万，泓泰市场部经理说不知情，泓泰镇上的厂停了。为泓泰担保',
    masked: '甲公司劳务合同没签，甲公司子公司投资了两百万，甲公司市场部经理说不知情，甲公司镇上的厂停了。为甲公司担保',
  },
  {
    why: 'firms of one brand apart, also where only one is told',
    told: ['昆山泓泰五金厂', '昆山泓泰五金制品有限公司', '苏州恒盛机械有限公司', '苏州恒盛达机械有限公司'],
    text: '昆山泓泰五金厂诉昆山泓泰五金制品有限公司。恒盛公司欠恒盛达钱，泓泰金属制品有限公司也欠',
    masked: '甲厂诉乙公司。丙公司欠丁公司钱，戊公司也欠',
  },
  {
    why: 'a firm of a group by its town and the brand of the group',
    told: ['江苏万腾集团有限公司', '江苏万腾集团昆山置业有限公司'],
    text: '万腾集团欠昆山万腾置业十二万',
    masked: '甲公司欠乙公司十二万',
  },
  {
    why: 'a firm that is called like a word, where it stands for a name',
    told: ['昆山四方食品有限公司', '张家港市联合铜业有限公司'],
    text: '他在四方上班，四方欠我工资。张家港市联合铜业有限公司（简称：联合）也欠。双方联合经营，村里来了四方宾客',
    masked: '他在甲公司上班，甲公司欠我工资。乙公司（简称：乙公司）也欠。双方联合经营，村里来了四方宾客',
  },
  {
    why: 'no name that only the ends of two words make',
    told: ['赵金明', '周书明', '青岛日通物流有限公司', '昆山中通物流有限公司'],
    text: '违约金明显过高，判决书明确写了。5日通过微信付款，合同中通知条款有误。金明说中通没付款',
    masked: '违约金明显过高，判决书明确写了。5日通过微信付款，合同中通知条款有误。赵某甲说乙公司没付款',
  },
  {
    why: 'a known brand, though a guess would cut it',
    told: ['苏州云启科技有限公司'],
    text: '付云启尾款，于云启处上班，安排云启发货',
    masked: '付甲公司尾款，于甲公司处上班，安排甲公司发货',
  },
  {
    why: "a bank and a town's only waterworks as people call them",
    told: ['招商银行股份有限公司苏州分行', '昆山市自来水集团有限公司'],
    text: '把招行列为被告，施工行为另案处理。自来水公司也没赔',
    masked: '把甲银行列为被告，施工行为另案处理。乙公司也没赔',
  },
  {
    why: 'whoever is called like a year, behind a verb',
    told: ['张建国', '郑海军'],
    text: '建国以来没有过。起诉建国之前先发函，海军以前借过一次',
    masked: '建国以来没有过。起诉张某甲之前先发函，郑某甲以前借过一次',
  },
  {
    why: 'whoever the text calls so, and two who stand without a sign between them',
    told: ['王建国', '徐厚德', '朱明', '蔡明凤'],
    text: '王建国来过，车间都叫他老王。收件人：徐厚德\n徐律师，您好。老朱老蔡都签了',
    masked: '王某甲来过，车间都叫他老王某。收件人：徐某甲\n徐某律师，您好。老朱某蔡某甲都签了',
  },
  {
    why: 'a firm before another that has a road in its name',
    told: ['昆山恒基管桩有限公司', '苏州鼎鑫路桥工程有限公司', '任晓燕'],
    text: '恒基管桩向鼎鑫路桥供货，任女士的房子是他们修的',
    masked: '甲公司向乙公司供货，任某甲女士的房子是他们修的',
  },
  {
    why: 'by the given name behind a word that is a surname too, also where two are listed',
    told: ['李志强', '赖水生'],
    text: '经志强、水生双方协商一致，付志强、水生各三万。证人应志强、水生到庭',
    masked: '经李某甲、赖某甲双方协商一致，付李某甲、赖某甲各三万。证人应某甲、赖某甲到庭',
  },
  {
    why: 'as somebody typed it, if hardly another is called alike',
    told: ['合肥盛和源商贸有限公司', '吐尔逊江·买买提'],
    text: '盛和源说付了，盛合源商贸又说没付。合同上写的是吐逊江·买买提',
    masked: '甲公司说付了，甲公司又说没付。合同上写的是吐某甲',
  },
  {
    why: 'no party by the sound of his name, where the text has somebody who is called so',
    told: ['合肥盛和源商贸有限公司', '詹红卫'],
    text: '苏州盛合源机械有限公司起诉盛和源，盛合源说没收到货款。车是刘宏伟开的，宏伟没喝酒',
    masked: '乙公司起诉甲公司，乙公司说没收到货款。车是刘某甲开的，刘某甲没喝酒',
  },
  {
    why: 'and of two firms that sound alike each',
    told: ['合肥盛和源商贸有限公司', '合肥盛合源物流有限公司'],
    text: '盛和源欠盛合源三万，盛合源起诉了',
    masked: '甲公司欠乙公司三万，乙公司起诉了',
  },
  {
    why: 'numbers by the word before them, and a patient, but no sum',
    told: ['潘晓琳'],
    text: '保单 5839472，银行卡58394721，本金 4458356，欠款：558321。处方：王丽，阿莫西林',
    masked: '保单 【编号1】，银行卡【编号2】，本金 4458356，欠款：558321。处方：王某甲，阿莫西林',
  },
  {
    why: 'somebody who does something to his firm, and no firm called after what he does',
    told: ['昆山泓泰物流有限公司'],
    text: '杨波挪用公司资金，张婷混进公司拿走公章。于总往公司打了款，老刘退出合作社。泓泰往公司派人',
    masked: '杨某甲挪用公司资金，张某甲混进公司拿走公章。于某甲总往公司打了款，刘某甲退出合作社。甲公司往公司派人',
  },
  {
    why: 'one firm by its brand and by that with 公司, though a county is called so',
    told: [],
    text: '长沙市永兴包装材料有限公司来过，永兴公司已付六万，永兴还欠他九万',
    masked: '甲公司来过，甲公司已付六万，甲公司还欠他九万',
  },
  {
    why: 'of two of one surname whoever holds the post, or of whom the file tells most',
    told: [],
    text: '付长海和付长林来过，付长海签了字，付长海说不清，长海走了。付经理明天来。石建业劝过他，院长石慧敏不肯，石院长签收',
    masked:
      '付某甲和付某乙来过，付某甲签了字，付某甲说不清，付某甲走了。付某经理明天来。石某甲劝过他，院长石某乙不肯，石某院长签收',
  },
  {
    why: 'neither what is counted nor a place, a job or a good wish, whoever is called like it',
    told: ['侯一诺', '潘晓琳'],
    text: '（一）户籍地：海南\n（二）岗位：普工\n一诺说谢谢姐，我知道了。客服和美工都说晓琳有福气',
    masked: '（一）户籍地：海南\n（二）岗位：普工\n侯某甲说谢谢姐，我知道了。客服和美工都说潘某甲有福气',
  },
  {
    why: 'whoever stands right before his firm, and the boss who is named behind 就是, but no type of company',
    told: ['林晓琳'],
    text: '委托诉讼代理人：郭立新江苏正衡律师事务所律师\n类型有限责任公司（自然人独资）\n彭总就是彭军嘛\nLIN/XIAOLIN MS',
    masked: '委托诉讼代理人：郭某甲甲事务所律师\n类型有限责任公司（自然人独资）\n彭某总就是彭某甲嘛\n林某甲 MS',
  },
  {
    why: 'a firm by the English name that the text gives beside the Chinese one, and one in capitals',
    told: ['韩国瑞林重机租赁株式会社'],
    text: '甲方：Seorim Heavy Lease Co., Ltd.（中文名：韩国瑞林重机租赁株式会社），韩国瑞林已付款\nNINGBO XINGDA CO., LTD|500',
    masked: '甲方：甲公司（中文名：甲公司），甲公司已付款\n乙公司|500',
  },
  {
    why: 'a firm beside whoever it is called after, a group beside its hospital, and 请安寓公司 whatever 请安 means',
    told: ['麦志强', '兰州安禾康复医院有限公司', '佛山市安寓房地产中介有限公司'],
    text: '佛山市志强门窗有限公司停工了，志强说请安寓公司付款，安寓不肯。甘肃安禾健康产业集团有限公司来过，安禾集团没签，安禾医院签了',
    masked: '丁公司停工了，麦某甲说请乙公司付款，乙公司不肯。丙公司来过，丙公司没签，甲公司签了',
  },
  {
    why: 'a firm whole that begins with the given name of a party, and 庞管家 in her post',
    told: ['敬天成'],
    text: '绵阳天成美居装饰工程有限公司欠款，天成告鼎川门窗有限公司。庞管家说他不在',
    masked: '乙公司欠款，敬某甲告甲公司。庞某甲管家说他不在',
  },
  {
    why: 'no half of an insurer, a bank or a telephone company that are no parties',
    told: [],
    text: '王丽的车在中国人民财产保险股份有限公司泾阳支公司投保，被告从招商银行苏州分行取钱，号码在中国移动通信集团江苏有限公司苏州分公司办理',
    masked:
      '王某甲的车在中国人民财产保险股份有限公司泾阳支公司投保，被告从招商银行苏州分行取钱，号码在中国移动通信集团江苏有限公司苏州分公司办理',
  },
  {
    why: 'an insurer, a bank, a power company and a hospital that sue or are sued',
    told: [],
    text: '王丽诉平安财险泾阳支公司一案。工商银行昆山支行与王丽借款合同纠纷。起诉国网山东省电力公司。我想告昆山市第一人民医院',
    masked: '王某甲诉甲保险公司一案。乙银行与王某甲借款合同纠纷。起诉丙公司。我想告丁医院',
  },
  {
    why: 'a shop and a cooperative beside their owners, after whom they are called',
    told: ['祁生福', '孙成哲'],
    text: '祁生福经营生福酿皮店，孙成哲是成哲水稻种植专业合作社的理事长。生福去饭店，成哲装修了房子',
    masked: '祁某甲经营甲店，孙某甲是乙合作社的理事长。祁某甲去饭店，孙某甲装修了房子',
  },
  {
    why: 'no clan and no two surnames',
    told: ['胡长根'],
    text: '胡氏宗亲理事会和胡氏兄弟都在。葛长松、阮玉梅没来，葛和阮的离婚登记是四月',
    masked: '胡氏宗亲理事会和胡氏兄弟都在。葛某甲、阮某甲没来，葛和阮某的离婚登记是四月',
  },
  {
    why: 'somebody by the other name that he writes under, and by the beginning of a long one',
    told: [],
    text: '骆一鸣Ethan：别甩锅\n李军：Ethan，发了\n骆一鸣Ethan：好\n骆一鸣Ethan：行\n招工的叫古丽娜尔。古丽说在办',
    masked:
      '骆某甲骆某甲：别甩锅\n李某甲：骆某甲，发了\n骆某甲骆某甲：好\n骆某甲骆某甲：行\n招工的叫古某甲。古某甲说在办',
  },
  {
    why: 'no street or building, though firms are called like them',
    told: [],
    text: '我在宏远路的奶茶店打工，宏远大厦的电梯坏了。她在福源巷开店，我住宏盛胡同。新丝路欠我工资',
    masked: '我在宏远路的奶茶店打工，宏远大厦的电梯坏了。她在福源巷开店，我住宏盛胡同。甲公司欠我工资',
  },
  {
    why: 'nor a place that is called like a client',
    told: ['北京宏泰贸易有限公司'],
    text: '宏泰欠我货款。我家住宏泰里，孩子在宏泰小学读书，到宏泰站下车。宏泰市场部的人在等',
    masked: '甲公司欠我货款。我家住宏泰里，孩子在宏泰小学读书，到宏泰站下车。甲公司市场部的人在等',
  },
  {
    why: 'but the client, where the same words tell of him too',
    told: ['北京宏泰贸易有限公司'],
    text: '他在宏泰市场买菜，宏泰市场部的人在宏泰站着，钱在宏泰里面',
    masked: '他在甲公司市场买菜，甲公司市场部的人在甲公司站着，钱在甲公司里面',
  },
  {
    why: 'nor where a client is and what it sells, but who is called by a word behind a place',
    told: [
      '海晏县金滩草畜开发有限公司',
      '红河州蒙自南湖石榴种植专业合作社',
      '越南山海果业有限公司',
      '滁州皖东春景园林工程有限公司',
    ],
    text: '海晏这边的牧民把草场租给金滩公司。对方越南代理要求赔偿石榴冻损。春景的盛工打电话来',
    masked: '海晏这边的牧民把草场租给甲公司。对方越南代理要求赔偿石榴冻损。乙公司的盛某甲工打电话来',
  },
  {
    why: 'no sentence before a firm, and no place where a shop only stands',
    told: [],
    text: '瑞丰巷里有家诊所。他在网上上传公司代码。那家厂叫什么湘锐机械，现在归孝感市众诚资产经营公司管，车停在彰冠镇阿牛修理厂。支付宝（中国）网络技术有限公司 提现',
    masked:
      '瑞丰巷里有家诊所。他在网上上传公司代码。那家厂叫什么乙公司，现在归甲公司管，车停在彰冠镇丙厂。支付宝（中国）网络技术有限公司 提现',
  },
  {
    why: 'a firm that has changed its name by both, so that the change can be read',
    told: ['宁波海韵文化有限公司'],
    text: '宁波海韵文化有限公司（原名宁波潮声贸易有限公司）。股东由杭州云启投资有限公司变更为宁波海韵文化有限公司',
    masked: '甲公司（原名乙公司）。股东由丙公司变更为甲公司',
  },
  {
    why: 'a partnership beside the firm whose staff it belongs to, and the owner of a farm beside it',
    told: ['深圳市启珩光电技术有限公司', '洪湖市万全镇毛德旺养殖场'],
    text: '深圳启珩同行咨询合伙企业（有限合伙）持有启珩20%。毛德旺养殖场欠款，毛德旺没付',
    masked: '丙公司持有甲公司20%。乙养殖场欠款，毛某甲没付',
  },
  {
    why: 'who writes under the name of his firm, though it begins like a surname',
    told: ['苏州金禾装饰有限公司'],
    text: '金禾小陈 10:01\n瓷砖到了\n金禾王磊 10:02\n@金禾小陈 小陈你验一下\n金禾小陈 10:05\n好的\n金禾王磊 10:06\n行',
    masked:
      '甲公司陈某甲 10:01\n瓷砖到了\n甲公司王某甲 10:02\n@甲公司陈某甲 陈某甲你验一下\n甲公司陈某甲 10:05\n好的\n甲公司王某甲 10:06\n行',
  },
  {
    why: 'in a text that names nobody, nothing',
    told: ['向东升', '深圳市星链科技有限公司'],
    text: '昨天向律师咨询了，和老师谈过，由经理决定。外卖小哥撞了小姨，在小诊所看的，开着玩笑说越便宜越好，快递寄顺丰',
    masked:
      '昨天向律师咨询了，和老师谈过，由经理决定。外卖小哥撞了小姨，在小诊所看的，开着玩笑说越便宜越好，快递寄顺丰',
  },
  {
    why: 'whoever may be either of two is neither',
    told: [],
    text: '刘总（刘建国）和刘总（刘建军）意见不一，刘总说不签',
    masked: '刘某总（刘某甲）和刘某总（刘某乙）意见不一，刘某总说不签',
  },
  {
    why: 'whoever speaks is called by his surname',
    told: ['禤美玲'],
    text: '调解记录\n禤：漏了两年了。\n禤：我签了三次',
    masked: '调解记录\n禤某甲：漏了两年了。\n禤某甲：我签了三次',
  },
  {
    why: 'in the characters of Hong Kong and Taiwan',
    told: ['浦金龙', '台州鼎耘实业有限公司'],
    text: '被告浦金龍於3月收到歐陽慧蘭女士的匯款。鼎耘實業的劉總說會還，浦董不認，已到勞工處投訴',
    masked: '被告浦某甲於3月收到欧阳某甲女士的匯款。甲公司的刘某甲總說會還，浦某董不認，已到勞工處投訴',
  },
  {
    why: 'goods, a town and an adverb are no firm and nobody, though a firm may be called like a word',
    told: [],
    text: '这次被投诉的四叶草手链是我们自己开模的。\n抢救是及时的,4分钟内就上了药。微澜欠我们三万，微澜的老板姓何。\n签收：到站：霍州。8/17　霍州 到达',
    masked:
      '这次被投诉的四叶草手链是我们自己开模的。\n抢救是及时的,4分钟内就上了药。甲公司欠我们三万，甲公司的老板姓何。\n签收：到站：霍州。8/17　霍州 到达',
  },
  {
    why: 'nor does a season leave as somebody whom only the text names',
    told: ['农历'],
    text: '儿子农忙，归男方。农忙季节女方要用车拉货的，可以借',
    masked: '儿子农某甲，归男方。农忙季节女方要用车拉货的，可以借',
  },
  {
    why: 'by a word only where he is meant',
    told: ['马建国', '周到'],
    text: '证人高兴欠我八万，昨天高兴来过。建国也借给他两万。现在大家都很不高兴。周到说他们服务很周到',
    masked: '证人高某甲欠我八万，昨天高某甲来过。马某甲也借给他两万。现在大家都很不高兴。周某甲说他们服务很周到',
  },
  {
    why: 'by a word, but not within a longer one of statutes',
    told: ['高峰'],
    text: '早高峰和高峰期都堵，高峰的车停在门口',
    masked: '早高峰和高峰期都堵，高某甲的车停在门口',
  },
  {
    why: 'by what looks like a surname, by half of a name, and by what the text says itself',
    told: [],
    text: '厍海借了钱，海哥说年底还。证人吉克木呷说，木呷也在场。阿坤真名叫钟国坤，坤哥收了钱',
    masked: '厍某甲借了钱，厍某甲哥说年底还。证人吉某甲说，吉某甲也在场。钟某甲真名叫钟某甲，钟某甲哥收了钱',
  },
  {
    why: 'whole, where a name has no Han surname',
    told: ['莎仁毕力格'],
    text: '把沙玛建华和海来日火的名字写上。毕力格塔娜没来，向扎拉嘎其其格借的钱。基建科向秀英科长不认',
    masked: '把沙某甲和海某甲的名字写上。毕某甲没来，向扎某甲借的钱。基建科向某甲科长不认',
  },
  {
    why: 'whole, where a name is in letters, and no word of English is anybody',
    told: ['Oliver James Hartley', 'Hemgård Interiör AB'],
    text: 'Leon Hartley与Oliver不和，Hemgård称货有色差。Subject: Minimum Guarantee。证人Дмитрий Орлов到庭',
    masked: '小丙与小甲不和，甲公司称货有色差。Subject: Minimum Guarantee。证人小乙到庭',
  },
  {
    why: 'without what stands beside the name',
    told: [],
    text: '翻译-Lily发来邮件。周口老海没来，书记李先加在场，安泊物业客服部的小施记的录',
    masked: '翻译-小甲发来邮件。周口海某甲没来，书记李某甲在场，甲公司客服部的施某甲记的录',
  },
  {
    why: 'whole, also where the title before the name and its surname are a word',
    told: ['过建新', '覃艳梅', '农小兵', '郑州二七金步商贸行'],
    text: '护士长孙丽和主管仲伟来了。儿子叫过一诺，法定代表人换成药凤英，去问艳梅小兵。金步的老板叫金步云。联系人：秘书长殷若兰，她骂“江边老饕”',
    masked:
      '护士长孙某甲和主管仲某甲来了。儿子叫过某甲，法定代表人换成药某甲，去问覃某甲农某甲。甲公司的老板叫金某甲。联系人：秘书长殷某甲，她骂“小甲”',
  },
  {
    why: 'a Uyghur by either name, but not his father, and names that end like a form of address',
    told: ['买买提·艾山', '艾尔肯·吐尔逊', '叶尔兰·木拉提别克'],
    text: '艾山认为扣多了，艾尔肯总您好。叶尔兰的父亲木拉提别克没来。萨利姆说没收到货，拉姆不识字，林秀姑是证人',
    masked: '买某甲认为扣多了，艾某甲总您好。叶某甲的父亲木某甲没来。萨某甲说没收到货，小甲不识字，林某甲是证人',
  },
  {
    why: 'also where the name begins with that of a town, whose people are called so too',
    told: ['贺兰芳', '安宁远'],
    text: '贺兰没来。丁浩从贺兰芳处收购枸杞，钱是从安宁远处借的',
    masked: '贺某乙没来。丁某甲从贺某甲处收购枸杞，钱是从安某甲处借的',
  },
  {
    why: 'whatever tells what somebody does, and how others call him',
    told: [],
    text: '庭后瞿仲裁员来电。大队利参谋说先交罚款，段大爹也在。群里先叫“操盘手阿浩”，后来改了。',
    masked: '庭后瞿某甲仲裁员来电。大队利某甲参谋说先交罚款，段某甲大爹也在。群里先叫“操盘手小甲”，后来改了。',
  },
  {
    why: 'a name of which only one part is known for one',
    told: [],
    text: '证人哈力木拉提和才仁加甫都到庭。',
    masked: '证人哈某甲和才某甲都到庭。',
  },
  {
    why: 'whoever is the second in his office',
    told: [],
    text: '镇里的徐副镇长说可以补，姜副乡长答应过，曹敏副局长不知道',
    masked: '镇里的徐某甲副镇长说可以补，姜某甲副乡长答应过，曹某甲副局长不知道',
  },
  {
    why: 'who has another post is another, and so is a son, whatever word his surname is',
    told: ['窦志强', '从福林', '沈月娥', '林小乐'],
    text: '村主任老靳没来，会计靳小军签了字。老窦答应赔，福林的儿子从伟回来了。沈月娥本姓也是沈，老会计记得，乐乐老师说',
    masked:
      '村主任老靳某没来，会计靳某甲签了字。窦某甲答应赔，从某甲的儿子从某乙回来了。沈某甲本姓也是沈，老会计记得，林某甲老师说',
  },
  {
    why: 'as he was heard or half hidden, and by a surname that hardly anybody has',
    told: ['仉慧敏', '冼炳坤', '母春雷'],
    text: '仉慧敏、冼炳坤和母春雷签了字，票据上打成张慧敏，银行印的是冼*坤。母总说要付，区小姐没听见',
    masked: '仉某甲、冼某甲和母某甲签了字，票据上打成张某甲，银行印的是冼某甲。母某总说要付，区某甲小姐没听见',
  },
  {
    why: 'as he was heard, though the text has his name nowhere right, and where two ways to write it are one',
    told: ['雷三妹'],
    text: '由雷三美签收。继承人于海鹏：于海鹏＿＿＿，于欣然：于欣然＿＿＿。信封上写着于海朋',
    masked: '由雷某甲签收。继承人于某甲：于某甲＿＿＿，于某乙：于某乙＿＿＿。信封上写着于某甲',
  },
  {
    why: 'a company by what looks like a person, and a child by what looks like a company',
    told: ['广西桂淼混凝土有限公司', '祝福', '祝福烧烤店'],
    text: '桂淼送来的对账函。女儿陈沐言（小名糖糖），糖糖的钢琴。福姐说祝福烧烤店欠租，祝福没来',
    masked: '甲公司送来的对账函。女儿陈某甲（小名陈某甲），陈某甲的钢琴。祝某甲姐说乙店欠租，祝某甲没来',
  },
  {
    why: 'in a chat behind his post, but nobody by the end of a word',
    told: ['郜永年'],
    text: '律师-郜 10:02\n收到\n客户 10:03\n好\n律师-郜 10:05\n郜永年开庭。多次找招商经理龚平交涉，他在6号楼',
    masked: '律师-郜某 10:02\n收到\n客户 10:03\n好\n律师-郜某 10:05\n郜某甲开庭。多次找招商经理龚某甲交涉，他在6号楼',
  },
  {
    why: 'in an English letter by the place too, and no day of the week',
    told: ['无锡康麓科技有限公司'],
    text: 'Hi Zoe, Wuxi Kanglu will sign on Thu, 13 June. 昨晚跟Oliver通了电话，Oliver Brandt同意',
    masked: 'Hi 小甲, 甲公司 will sign on Thu, 13 June. 昨晚跟小乙通了电话，小乙同意',
  },
  {
    why: 'by a nickname with a sentence behind it, and of a family whoever the title fits',
    told: ['涂磊', '宗福生', '宗玉婷'],
    text: '磊哥不加班 08:40\n好\n孙浩然 08:41\n涂磊哥你来\n磊哥不加班 08:42\n宗福生和宗玉婷都在，宗老签了字，宗女士不肯',
    masked:
      '涂某甲 08:40\n好\n孙某甲 08:41\n涂某甲哥你来\n涂某甲 08:42\n宗某甲和宗某乙都在，宗某老签了字，宗某女士不肯',
  },
  {
    why: 'by a brand that is a word, before a trade or in the name of a file, and brothers as two',
    told: ['温州大象鞋材有限公司', '吉木伍呷'],
    text: '文件：大象_对账单.xlsx。大象已经去法院了。收件人不是靳小燕就是靳小鹏，伍呷的儿子吉木拉且没来，拉且住六冬屯21号',
    masked:
      '文件：甲公司_对账单.xlsx。甲公司已经去法院了。收件人不是靳某甲就是靳某乙，吉某甲的儿子吉某乙没来，吉某乙住【地址1】',
  },
  {
    why: 'by its brand behind a district too, and no firm of another town by its own',
    told: ['徐州骏达运输有限公司', '吴江永宝贸易有限公司', '昆山益丰大药房有限公司', '东莞天地旅行社有限公司'],
    text: '骏达运输的车是向上海骏达运输有限公司租的，永宝和益丰不知情，天津新天地旅行社有限公司也不知情',
    masked: '甲公司的车是向丁公司租的，乙公司和丙公司不知情，戊公司也不知情',
  },
  {
    why: 'but by no word for what anybody does, and a village is one behind its township',
    told: ['昆山市花桥镇向阳村村民委员会', '昆山市康复医院', '太仓市城厢镇一家人餐馆'],
    text: '花桥镇向阳村修了路，开了一家饭店，祝早日康复',
    masked: '花桥镇甲村修了路，开了一家饭店，祝早日康复',
  },
  {
    why: 'by one character where hardly a word begins so, and an official is no party',
    told: ['邓丽华', '单晓蕾'],
    text: '邓丽华和单晓蕾。邓全责，楼上姓邓的。邓小平理论，邓镇长没来。【批注蕾：好】',
    masked: '邓某甲和单某甲。邓某全责，楼上姓邓的。邓小平理论，邓某镇长没来。【批注单某甲：好】',
  },
  {
    why: 'but not within the name of a town, a case number or what a tool tells line by line',
    told: ['齐齐跆拳道有限公司'],
    text: '齐齐退钱。齐齐哈尔市富拉尔基区人民检察院，东劳人仲院长安庭案字〔2024〕2274号，{"explain":"届满\\n注意：例外\\n注意：顺延\\n注意：核对"}',
    masked:
      '甲公司退钱。齐齐哈尔市富拉尔基区人民检察院，东劳人仲院长安庭案字〔2024〕2274号，{"explain":"届满\\n注意：例外\\n注意：顺延\\n注意：核对"}',
  },
  {
    why: 'by whatever part of its name a firm is called, be it a town or a number',
    told: [
      '天津滨海华瑞化工有限公司',
      '江西瑞昌铜业有限公司',
      '中铁十四局集团有限公司',
      '珠海横琴盈科达融资租赁有限公司',
      '贵阳银行股份有限公司六盘水分行',
      '中国人民财产保险股份有限公司保定市分公司',
    ],
    text: '华瑞说被罚了，瑞昌铜业没付。瑞昌问能不能缓，十四局说钱已经打了，盈科达现主张加速到期，在贵阳银行六盘水分行贷款，人保不认',
    masked:
      '甲公司说被罚了，乙公司没付。乙公司问能不能缓，丙公司说钱已经打了，丁公司现主张加速到期，在戊银行贷款，己保险公司不认',
  },
  {
    why: 'a foreigner by half of his name, or with the surname first',
    told: [],
    text: '托马斯·勃兰特到会，勃兰特先生说先看样品。Tobias Reinhardt wrote. From: Reinhardt, Tobias',
    masked: '托某甲到会，托某甲先生说先看样品。小甲 wrote. From: 小甲',
  },
  {
    why: 'by a later word of the name with its trade, and as everybody calls the builders and banks of the state',
    told: [
      '海南南海明珠旅游有限公司',
      '中国建筑第八工程局有限公司',
      '中国工商银行股份有限公司苏州分行',
      '深圳瀚图设计有限公司',
    ],
    text: '明珠旅游不退票。中建八局没付款，工行苏州分行拒贷。瀚图设计费十万未付',
    masked: '甲公司不退票。乙公司没付款，丙银行拒贷。丁公司设计费十万未付',
  },
  {
    why: 'but not where a town is called so',
    told: ['马永福', '李东阳', '赵建德'],
    text: '向桂林市永福县法院起诉，东阳法院判了，合同在建德签订。永福说不还',
    masked: '向桂林市永福县法院起诉，东阳法院判了，合同在建德签订。马某甲说不还',
  },
  {
    why: 'below a heading also by a word, and behind his role without the word that follows',
    told: [],
    text: '业主\t欠费\n高峰\t500\n被告人王磊曾供述，陈𬭚来了',
    masked: '业主\t欠费\n高某甲\t500\n被告人王某甲曾供述，陈某甲来了',
  },
  {
    why: 'by a part of the name that no dictionary has, without whoever works there',
    told: ['平凉崆峒黄土情杂粮专业合作社', '义乌市千百针布艺商行', '常州悦邻里物业服务有限公司'],
    text: '荞麦送到黄土情场院。发千百针两箱，由悦邻里管家签收，货款存在天门农商行',
    masked: '荞麦送到甲合作社场院。发乙店两箱，由丙公司管家签收，货款存在天门农商行',
  },
  {
    why: 'a company with its brand in any quotation marks, in JSON too, known or not',
    told: ['上海"蓝鲸"贸易有限公司'],
    text: '{"text":"上海\\"蓝鲸\\"贸易有限公司，上海“蓝鲸”贸易有限公司，蓝鲸公司，南通「海棠」纺织有限公司"}',
    masked: '{"text":"甲公司，甲公司，甲公司，乙公司"}',
  },
  {
    why: 'a company of whose name a bank has hidden a part',
    told: ['杭州鼎川**有限公司'],
    text: '杭州鼎川**有限公司未付款，鼎川公司说已付',
    masked: '甲公司未付款，甲公司说已付',
  },
  {
    why: 'where a company begins, the sentence tells',
    told: [],
    text: '客户说鼎盛贸易有限公司不付款，和平电器有限公司也起诉了',
    masked: '客户说甲公司不付款，乙公司也起诉了',
  },
  {
    why: 'nobody has told them: a people, a column and a title do',
    told: [],
    text: '宝力德，蒙古族，1972年4月11日生，汉族\n日期  对方户名  对方账号  金额\n3月11日  昆山好又鲜超市  6217****8820  328.50\n3月12日  财付通  -  15.00\n经手人是热合曼经理',
    masked:
      '宝某甲，蒙古族，1972年4月11日生，汉族\n日期  对方户名  对方账号  金额\n3月11日  甲超市  【账号1】  328.50\n3月12日  财付通  -  15.00\n经手人是热某甲经理',
  },
  {
    why: 'of a family the one whom nobody calls otherwise, and a father beside his child',
    told: ['瞿淑芬', '瞿海波', '瞿海燕', '贺一鸣', '苗翠兰', '苗壮'],
    text: '瞿奶奶的存折在海波手里，燕子垫的养老院费。一鸣推了人，他爸爸老贺来了，我喊贺先生坐下。苗阿姨：苗壮的通知书您收到了吧',
    masked:
      '瞿某奶奶的存折在瞿某甲手里，瞿某乙垫的养老院费。贺某甲推了人，他爸爸老贺某来了，我喊贺某先生坐下。苗某阿姨：苗某甲的通知书您收到了吧',
  },
  {
    why: 'shops and farms of four characters, and what each is',
    told: ['昌隆超市', '水口林场', '鄢家饭庄', '三坊装修队', '陈方安生'],
    text: '在昌隆超市滑倒了，水口林场不认，给鄢家饭庄送豆腐。三坊装修队没有资质，陈方安生作证',
    masked: '在甲超市滑倒了，乙林场不认，给丙店送豆腐。丁装修队没有资质，陈方某甲作证',
  },
  {
    why: 'by a brand wherever it stands, but no word behind it, and by one that two share',
    told: ['恒昶冷链仓储有限公司', '北京数栈科技有限公司', '上海康沅医药有限公司', '苏州康沅生物有限公司', '苟丽'],
    text: '存在恒昶冷库的蒜薹，7月8日数栈机房停电。上海康沅和苏州康沅都来了，两家康沅一起告。苟丽花7.5万盘下',
    masked: '存在甲公司冷库的蒜薹，7月8日乙公司机房停电。丙公司和丁公司都来了，两家丙丁公司一起告。苟某甲花7.5万盘下',
  },
  {
    why: 'but no sum without its 元, no case and no model',
    told: ['潘晓琳'],
    text: '潘晓琳\t558321\n诉请金额9035185，法院支持7768856，（2018）浙0106执24745，冲床JH21-110，取件码660214',
    masked: '潘某甲\t558321\n诉请金额9035185，法院支持7768856，（2018）浙0106执24745，冲床JH21-110，取件码【编号1】',
  },
  {
    why: 'and each number of a list or a column, but no day below the last heading',
    told: ['潘晓琳'],
    text: '发票号码65740612、99959323、97092580，共650000\n日期\t微信号\n20230226\tkshongtai',
    masked: '发票号码【发票号1】、【编号1】、【编号2】，共650000\n日期\t微信号\n20230226\t【微信1】',
  },
  {
    why: 'institutions by their number alone, and no bus by its company',
    told: [
      '天津市第一中心医院',
      '新疆生产建设兵团第八师一四三团',
      '成都市公共交通集团有限公司',
      '滑县供销合作社联合社',
    ],
    text: '先在一中心看的急诊，143团承包给他，坐56路公交车摔了，租滑县供销社的门面，滑县人民法院判了',
    masked: '先在甲医院看的急诊，乙团承包给他，坐56路公交车摔了，租丙供销社的门面，滑县人民法院判了',
  },
  {
    why: 'in bold, with the words between two names',
    told: ['杭州鼎川机电有限公司'],
    text: '**陈静**没有向**鼎川机电**付款，电话13800138000',
    masked: '**陈某甲**没有向**甲公司**付款，电话【手机号1】',
  },
  {
    why: 'behind 向, which is a surname too',
    told: [],
    text: '双方已和解。向李强支付三万元，向荣成市人民法院起诉。请丁秀满董事长和王芳老师签字',
    masked: '双方已和解。向李某甲支付三万元，向荣成市人民法院起诉。请丁某甲董事长和王某甲老师签字',
  },
  {
    why: 'by what everybody calls a bank, a school or a hospital, but no town and no days',
    told: ['中国建设银行股份有限公司苏州市分行', '南京市第一中学', '武汉协和医院', '北京58到家信息技术有限公司'],
    text: '我在苏州市工作，建行不给办。南京一中开除了他，武汉协和不认，58到家58天没来',
    masked: '我在苏州市工作，甲银行不给办。乙中学开除了他，丙医院不认，丁公司58天没来',
  },
  {
    why: 'each on the roster is himself, whatever else his name is',
    told: ['陈高峰', '高峰', '余生', '张健康'],
    text: '高峰说钱是陈高峰收的，余生说没有。健康说货没到，健康状况良好',
    masked: '高某甲说钱是陈某甲收的，余某甲说没有。张某甲说货没到，健康状况良好',
  },
  {
    why: 'two companies with a verb between them are no third one, and no word behind a name belongs to it',
    told: ['上海联创天成信息技术有限公司', '深圳市华旭电子股份有限公司', '周伟', '李强'],
    text: '华旭电子收购联创天成。周伟尚欠本金，周伟华为公司的股票能不能分？强哥说班主任有异议',
    masked: '乙公司收购甲公司。周某甲尚欠本金，周某甲华为公司的股票能不能分？李某甲哥说班主任有异议',
  },
  {
    why: 'an owner and the shop that is called after him, in a street of a district',
    told: ['周建军', '成都市金牛区建军蹄花店', '深圳市龙岗区布吉街道嘉欣花店', '高明'],
    text: '现在建军要把店转让出去，老王说合作社不管。嘉欣花店在布吉街道。高明单方解约，孩子去了佛山奶奶家',
    masked: '现在周某甲要把店转让出去，王某甲说合作社不管。甲店在布吉街道。高某甲单方解约，孩子去了佛山奶奶家',
  },
  {
    why: 'by a rare surname that is a word too, and rather a building too than not who speaks',
    told: [],
    text: '税小龙借给母小林五万元，有借条。老楼说这栋老楼要拆，那口老井归谁',
    masked: '税某甲借给母某甲五万元，有借条。楼某甲说这栋楼某甲要拆，那口老井归谁',
  },
  {
    why: 'where a company is names nobody, unless it is the only name that it has',
    told: ['东莞市厚街鑫步鞋业有限公司', '深圳市宝安区沙井鸿运五金店', '徐州市汉风重工有限公司'],
    text: '厚街人社分局说鑫步欠薪。明天去沙井开庭，鸿运五金的老板不来。汉风第十二天才发函。姑娘嫁到沙溪，逢年过节给点钱',
    masked:
      '厚街人社分局说甲公司欠薪。明天去沙井开庭，乙店的老板不来。丙公司第十二天才发函。姑娘嫁到沙溪，逢年过节给点钱',
  },
  {
    why: 'a company with its place in brackets is one, and another than the party with that brand',
    told: ['上海沐耘餐饮管理有限公司'],
    text: '沐耘的子公司沐耘（昆山）食品有限公司和沐耘食品(苏州)有限公司都没有许可证',
    masked: '甲公司的子公司乙公司和丙公司都没有许可证',
  },
  {
    why: 'a temple is nobody called 普, and a pig farm no company',
    told: ['普济寺', '白云观', '黄大观', '幸福养猪场', '蓝湾网吧'],
    text: '普济寺和白云观都说没收到钱，黄大观从幸福养猪场去了蓝湾网吧',
    masked: '甲寺和乙道观都说没收到钱，黄某甲从丙养猪场去了丁店',
  },
  {
    why: 'a station, an inn, a lender and an insurer by what is left of their names, and nothing of them stays behind',
    told: ['江州广播电视台', '云上人家民宿', '石嘴山市惠农区农村信用合作联社', '中国出口信用保险公司浙江分公司'],
    text: '他在江州台做主持，平台上写的是云上人家宾馆，在惠农区信用联社贷了十万，信保拒赔',
    masked: '他在甲电视台做主持，平台上写的是乙民宿，在丙信用社贷了十万，丁保险公司拒赔',
  },
  {
    why: 'a village and an estate are their committees, but neither the next village nor the town is',
    told: ['上坪村村民委员会', '大兴村村民委员会', '上坪村第三村民小组', '翠湖名邸业主委员会'],
    text: '上坪村三组挖井，上坪的支书不认。大上坪村委会和上坪乡政府都来了。大兴村民代表说大兴区不管，翠湖名邸的业主找业委会',
    masked:
      '甲村三组挖井，甲村的支书不认。大上坪村委会和上坪乡政府都来了。乙村民代表说大兴区不管，丙小区的业主找业委会',
  },
  {
    why: 'by its kind alone who has no other name, where no other one is meant, and no statute',
    told: ['安平县中医院', '宜平市残疾人联合会', '安和市精神卫生中心'],
    text: '中医院说没责任，让他去省中医院，哪家中医院都行。残联来人了，省残联没来。精神卫生中心按精神卫生法收人',
    masked: '甲医院说没责任，让他去省中医院，哪家中医院都行。乙联合会来人了，省残联没来。丙卫生中心按精神卫生法收人',
  },
  {
    why: 'by its trade, where the text has no other of it',
    told: ['临川盐业有限责任公司', '石家庄市第四建材厂', '泉州市石井装卸有限公司'],
    text: '盐业公司说货在建材四厂。还有一家装卸公司，装卸公司都这样，建材三厂也是',
    masked: '甲公司说货在乙厂。还有一家装卸公司，装卸公司都这样，建材三厂也是',
  },
  {
    why: 'a ship with the brand of its owner, and another brand that only begins like a known one',
    told: ['舟山岱蓬海运有限公司', '江门市欧洛卫浴有限公司', 'Oceanic Fern Shipping Ltd.'],
    text: '岱蓬16轮和“岱蓬58”轮相撞，“Fern Star”搁浅。三家厂卖“欧洛士”水龙头，不是“欧洛牌”',
    masked: '甲公司16轮和“甲公司58”轮相撞，“丙公司”搁浅。三家厂卖“丁公司”水龙头，不是“乙公司牌”',
  },
  {
    why: 'of one name a temple, a village, a quarter and an estate are four, and a tree is none',
    told: [
      '龙王庙',
      '龙王庙村村民委员会',
      '翠湖社区居民委员会',
      '翠湖小区业主委员会',
      '大槐树村村民委员会',
      '上河村村民委员会',
    ],
    text: '龙王庙村的人去龙王庙烧香。翠湖社区不是翠湖小区，大槐树村有棵大槐树。从上河到这里的桥断了，上河村的路也断了',
    masked: '乙村的人去甲庙烧香。丙社区不是丁小区，戊村有棵大槐树。从己村到这里的桥断了，己村的路也断了',
  },
  {
    why: 'a company in an English sentence, without the words before it',
    told: ['Tarnbrook Lighting Ltd'],
    text: 'If Westmark Co., Ltd. does not pay by Friday, Tarnbrook Lighting Ltd will sue. Lighting costs rise',
    masked: 'If 乙公司 does not pay by Friday, 甲公司 will sue. Lighting costs rise',
  },
  {
    why: 'nobody in what is said behind a label, in thanks, in what belongs to everybody, and before a line that goes on',
    told: [],
    text: '说话人1：有有有 一张黄色的\n说话人2：千把块钱吧 你录了\n辛苦王律师了。雷先生说自来水公司停了水，长沙动物园的猴子咬人。家具店经营\n者皮先进的证言',
    masked:
      '说话人1：有有有 一张黄色的\n说话人2：千把块钱吧 你录了\n辛苦王某甲律师了。雷某甲先生说自来水公司停了水，长沙动物园的猴子咬人。家具店经营\n者皮某甲的证言',
  },
  {
    why: 'the client behind a word that could be his surname, and in Cantonese',
    told: ['韩贵生', '伍瑞琼'],
    text: '老韩来过。剪了两天羊毛。毛老韩拉走了。住表姐阿娟度，琼婶嚟过',
    masked: '韩某甲来过。剪了两天羊毛。毛韩某甲拉走了。住表姐小甲度，伍某甲婶嚟过',
  },
  {
    why: 'of one name a temple, a village, a quarter and an estate are four, and a tree is none',
    told: [
      '龙王庙',
      '龙王庙村村民委员会',
      '翠湖社区居民委员会',
      '翠湖小区业主委员会',
      '大槐树村村民委员会',
      '上河村村民委员会',
    ],
    text: '龙王庙村的人去龙王庙烧香。翠湖社区不是翠湖小区，大槐树村有棵大槐树。从上河到这里的桥断了，上河村的路也断了',
    masked: '乙村的人去甲庙烧香。丙社区不是丁小区，戊村有棵大槐树。从己村到这里的桥断了，己村的路也断了',
  },
  {
    why: 'a shop by the end of its name, behind the mountain, the river or the market where it is',
    told: ['德清县莫干山白云间饭店', '深圳市宝安区沙井鸿运五金店'],
    text: '白云间饭店的老板不退钱，鸿运五金店也不退',
    masked: '甲饭店的老板不退钱，乙店也不退',
  },
  {
    why: 'a village by its name alone, though it is a word or a county too, and no part of its group',
    told: ['昌宁县红旗村民委员会', '桃源社区居民委员会', '嵩南镇石门村第五村民组'],
    text: '红旗不肯盖章，村口插着红旗。物业费没人交，桃源那边说不管。委托人：石门村第五村民组',
    masked: '甲村不肯盖章，村口插着红旗。物业费没人交，乙社区那边说不管。委托人：丙村第五村民组',
  },
  {
    why: 'a company that is called like the township where it is',
    told: ['宜宾竹海锂回收科技有限公司'],
    text: '竹海说不付，这条竹海不肯签。周末去竹海玩，住在竹海镇',
    masked: '甲公司说不付，这条甲公司不肯签。周末去竹海玩，住在竹海镇',
  },
  {
    why: 'a society, a station or a squad by what people leave of its name, and a temple by itself',
    told: [
      '石滘村经济联合社',
      '西安市长安区文物保护所',
      '兰州市公安局交通警察支队七里河大队',
      '宁波市镇海区慈善总会',
      '扈氏宗祠管理委员会',
      '滑县供销合作社联合社',
    ],
    text: '租了石滘联社的厂房，给长安区文保所打了电话，七里河交警大队来了，房捐给区慈善总会，借扈氏宗祠拍戏，县供销社不管',
    masked: '租了甲合作社的厂房，给乙保护所打了电话，丙交通警察支队来了，房捐给丁慈善总会，借戊宗祠拍戏，己供销社不管',
  },
  {
    why: "the sentence before or behind a company isn't part of its name, nor is the town of its province where it is",
    told: ['惠州市惠阳声浪电子厂', '株式会社小川商事', '贵州窖上客酒业有限公司', '琅琊湾渔业专业合作社', '果秀珍'],
    text: '3月中旬 声浪备料，承蒙小川商事多年关照。他在仁怀窖上客酒业烤酒，油补打到合作社账上。保定果大娘的赡养案',
    masked: '3月中旬 甲厂备料，承蒙乙公司多年关照。他在仁怀丙公司烤酒，油补打到合作社账上。保定果某甲大娘的赡养案',
  },
  {
    why: 'what a builder has built is none of its companies, and each estate another one',
    told: ['漳州碧榕房地产开发有限公司'],
    text: '买的是碧榕湾二期，碧榕花园的业主也来了，碧榕在城里没有房子',
    masked: '买的是乙小区二期，丙小区的业主也来了，甲公司在城里没有房子',
  },
  {
    why: 'a word that two schools share is either of them, and nobody else',
    told: ['明德小学', '明德中学', '王芳'],
    text: '明德小学告明德中学，王芳说明德先动手',
    masked: '甲小学告乙中学，王某甲说甲乙单位先动手',
  },
  {
    why: 'a party by its trade before its people, and no company that is only called by its trade',
    told: ['北京鹿棠软件有限公司', '山东孔孟之乡文旅发展有限公司'],
    text: '会议时间：周二10:00\n参会：文旅 孔令桥、颜主任；鹿棠 季然、陶乐\n样品借给厦门一家展览公司',
    masked: '会议时间：周二10:00\n参会：乙公司 孔某甲、颜某甲主任；甲公司 季某甲、陶某甲\n样品借给厦门一家展览公司',
  },
  {
    why: 'an institute that only tests something is no party',
    told: ['包头市稀和磁材有限公司'],
    text: '建议各留三块样，送包头稀土研究院检测，费用先由稀和垫',
    masked: '建议各留三块样，送包头稀土研究院检测，费用先由甲公司垫',
  },
  {
    why: 'once where half of his name could be one, by his post, and by a name that is a town where he acts',
    told: ['包立新', '邰玉环'],
    text: '法定代表人郝保平取保在家。郝总说好。包场长手上有录音，去玉环的车票也在。玉环还提了一条',
    masked: '法定代表人郝某甲取保在家。郝某总说好。包某甲场长手上有录音，去玉环的车票也在。邰某甲还提了一条',
  },
  {
    why: 'by his nickname, though his shop has it too',
    told: ['莽哥钵钵鸡店'],
    text: '莽子：今天4320\n眼镜：没油了\n莽子：忙昏了\n眼镜：莽哥，账呢\n莽子：明天发\n眼镜：莽哥钵钵鸡要关门了',
    masked: '小乙：今天4320\n小甲：没油了\n小乙：忙昏了\n小甲：小乙哥，账呢\n小乙：明天发\n小甲：甲店要关门了',
  },
  {
    why: 'the city’s investor by what everybody calls it, and no quarter where somebody lives',
    told: ['安陵市城市建设投资集团有限公司', '扈军社'],
    text: '城投公司欠款，城投工程部认了。扈军社在福清龙田做会头，伯父住顺德容桂，车停在阿城建材市场',
    masked: '甲公司欠款，甲公司工程部认了。扈某甲在福清龙田做会头，伯父住顺德容桂，车停在阿城建材市场',
  },
  {
    why: 'whose given name ends like a form of address, and a bank without a branch',
    told: ['蓝招弟', '中国农业银行股份有限公司', '乐志平', '乐思齐'],
    text: '这样一来招弟要倒贴，农行不能减免。乐思齐，4岁，爸爸乐志平在群里骂人，园长要告老乐',
    masked: '这样一来蓝某甲要倒贴，甲银行不能减免。乐某乙，4岁，爸爸乐某甲在群里骂人，园长要告老乐某',
  },
  {
    why: 'no family, no part of a car and no office for a person',
    told: ['瞿凡'],
    text: '童雅琴：瞿律师在吗\n瞿凡：在，您说\n童雅琴：我在无锡凌家做保姆，隔壁覃家妹子说B柱切割过，CFO Linda知道',
    masked: '童某甲：瞿某律师在吗\n瞿某甲：在，您说\n童某甲：我在无锡凌家做保姆，隔壁覃家妹子说B柱切割过，CFO 小甲知道',
  },
  {
    why: 'foreigners by what their passports say, and rare surnames by all that belongs to them',
    told: ['马克·霍夫曼', '安东尼奥·罗沙', '张简志豪', '第五建军', '农德贵', '漆雕文'],
    text: '看Mark的协议，护照上是António Rosa。张简总说志豪去台南。第五师傅依第十四条申请。去年德贵在靖西修路，漆雕先生没来',
    masked:
      '看马某甲的协议，护照上是安某甲。张简某甲总说张简某甲去台南。第五某甲师傅依第十四条申请。去年农某甲在靖西修路，漆雕某甲先生没来',
  },
  {
    why: 'by a byname that is a word, in a row of his own, and no company behind what 老贺 says',
    told: ['中塬铁建第八工程局有限公司', '仇雪峰'],
    text: '八局不付款，老贺讲公司欠他钱。技术姓吴，外号博士，管电脑。管理人负责人仇雪峰主持，仇律师宣布休会\n韦春花 针车 13850\n蓝建国 裁断 16700\n小韦 学徒 5400',
    masked:
      '甲公司不付款，贺某甲讲公司欠他钱。技术姓吴，外号小甲，管电脑。管理人负责人仇某甲主持，仇某律师宣布休会\n韦某甲 针车 13850\n蓝某甲 裁断 16700\n小韦某 学徒 5400',
  },
  {
    why: 'whoever is listed beside somebody, and whoever is called so by the text itself',
    told: ['郎玉堂', '周建红', '邓老三'],
    text: '工人惠军、惠民、拓文斌都没拿到钱。大家管玉堂叫郎爷，郎爷不来。村里都喊周建红红姑，红姑没份。邓老三（身份证名邓永贵）招的工，引燃对面米家的柴垛，他只签个“丁”字',
    masked:
      '工人惠某甲、惠某乙、拓某甲都没拿到钱。大家管郎某甲叫郎某甲爷，郎某甲爷不来。村里都喊周某甲周某甲姑，周某甲姑没份。邓某甲（身份证名邓某甲）招的工，引燃对面米家的柴垛，他只签个“丁”字',
  },
  {
    why: 'one of two companies whose names begin alike, and the company rather than its branch or its shop',
    told: [
      '西安升擎电梯有限公司',
      '西安升擎电梯维保有限公司',
      '四川筑屏建设工程有限公司',
      '四川筑屏建设工程有限公司绵阳分公司',
    ],
    text: '打了升擎电话，合同是跟升擎电梯签的，不是西安升擎电梯维保有限公司。筑屏绵阳分公司没钱，能不能告筑屏总公司',
    masked: '打了甲公司电话，合同是跟甲公司签的，不是乙公司。丁公司没钱，能不能告丙公司',
  },
  {
    why: 'with nothing of what stands beside them',
    told: ['宜昌市峡江旅游开发有限公司', '重庆渝磁电子有限公司', '上海芮禾餐饮管理有限公司', '韦建军', '孙长海'],
    text: '锐思软件给峡江旅游开发票务小程序，合同价42万。派员到渝磁璧山工厂，渝磁王会计占芮禾20%。因为建军没来，长海叔撞了一辆鲁R的轿车',
    masked:
      '丁公司给甲公司开发票务小程序，合同价42万。派员到乙公司璧山工厂，乙公司王某甲会计占丙公司20%。因为韦某甲没来，孙某甲叔撞了一辆鲁R的轿车',
  },
  {
    why: 'by half a brand, and whoever is called a relative is another',
    told: ['湖北九州通达汽车租赁有限公司', '徐州彭泰钢结构有限公司', '慕容秀兰'],
    text: '九州通达没付钱，通达的单总是彭泰派来的。老程来了，冷库是他堂侄程亮的。秀兰大娘就是慕容大娘，住湖南省衡阳市蒸湘区\n于海洋',
    masked:
      '甲公司没付钱，甲公司的单某甲总是乙公司派来的。老程某来了，冷库是他堂侄程某甲的。慕容某甲大娘就是慕容某甲大娘，住湖南省衡阳市蒸湘区\n于某甲',
  },
  {
    why: 'by whatever part of its name people take, be it a place too',
    told: [
      '哈尔滨冰城旺角商业管理有限公司',
      '定远县兴城建设投资有限公司',
      '湛江市霞山区海利冰鲜档',
      '石林彝族自治县阿着底刺绣专业合作社',
    ],
    text: '律师啊，旺角那个床子的事儿，他们今天贴条了。晶耀给兴城投做的屋顶光伏，尾款没给。毕光荣把刺绣社的门面刷了。他欠海利三千',
    masked:
      '律师啊，甲公司那个床子的事儿，他们今天贴条了。戊公司给乙公司做的屋顶光伏，尾款没给。毕某甲把丁合作社的门面刷了。他欠丙店三千',
  },
  {
    why: 'father and son, who pays whom, and a daughter by her surname',
    told: ['冯爱国', '冯凯', '伍志高', '伍小满', '伍建军', '钟丽华'],
    text: '老冯把拆迁款42万打给冯凯。伍志高是小满的爸爸，老伍次要责任。钟小姐的妈妈今年81，丽华说签的是二级护理',
    masked:
      '老冯某把拆迁款42万打给冯某甲。伍某甲是伍某乙的爸爸，老伍某次要责任。钟某小姐的妈妈今年81，钟某甲说签的是二级护理',
  },
  {
    why: 'and no verb goes with a company, no share and no holiday with a surname',
    told: ['北京墨时代教育科技有限公司', '江西赣泓劳务派遣有限公司'],
    text: '东方老师在墨时代教写作。他说小熊是赣泓派遣来的。启明是大股东占六成五，对方是沈阳铁西的一家经销商，房东欧阿姨贴了通知',
    masked:
      '东方某甲老师在甲公司教写作。他说熊某甲是乙公司派遣来的。启明是大股东占六成五，对方是沈阳铁西的一家经销商，房东欧某甲阿姨贴了通知',
  },
  {
    why: 'a shop in a street, a verb before a lady, and who tells of somebody else’s father',
    told: ['南宁市五一路美洁干洗店', '绵阳涪景城市投资有限公司', '任亚楠', '倪国良', '倪晨'],
    text: '那美洁的押金两万在房东李叔那里。城投的蒲主任没来，望任女士谅解。来电人姓郝，签字人“董伟”并非辽兴公司员工。老倪去申请变更，承租人是他父亲倪阿根，他儿子倪晨来过',
    masked:
      '那甲店的押金两万在房东李某甲叔那里。乙公司的蒲某甲主任没来，望任某甲女士谅解。来电人姓郝，签字人“董某甲”并非丙公司员工。老倪某去申请变更，承租人是他父亲倪某乙，他儿子倪某甲来过',
  },
  {
    why: 'a shop in a market, one of fourteen, and a ship with its number, but no police station and no question',
    told: ['纪凯', '广州市海珠区中大布匹市场丽新布行', '陈亚弟'],
    text: '纪凯有股份，纪占70%，布是在丽新拿的。申报人：龚亮等14人，龚亮代报。亚弟的船“琼海口03127”撞了，现在起诉晚不晚。我们是新平旺派出所的民警',
    masked:
      '纪某甲有股份，纪某占70%，布是在甲店拿的。申报人：龚某甲等14人，龚某甲代报。陈某甲的船“【船号1】”撞了，现在起诉晚不晚。我们是新平旺派出所的民警',
  },
  {
    why: 'a father by 老 beside his daughter, and whom the text doesn’t name is not taken for his son',
    told: ['韩雪', '韩永年', '程爱国', '程莉', '程勇', '泉州锦屿鞋业有限公司', '芜湖市镜湖区小灵通搬家服务部'],
    text: '韩雪的彩礼打到韩永年卡上，老韩说花了。钱由程勇领走了，程莉不同意，老程有份遗嘱。她在锦屿刷胶，委托小灵通搬家，运费680元',
    masked:
      '韩某甲的彩礼打到韩某乙卡上，老韩某说花了。钱由程某乙领走了，程某甲不同意，老程某有份遗嘱。她在甲公司刷胶，委托乙店搬家，运费680元',
  },
  {
    why: 'nobody who only works somewhere, and no former owner',
    told: ['雷万全'],
    text: '雷万全在天水种花牛苹果，2022年把果园30亩包给侯彩霞。老老板姓江，这周五我到于都来，您把存折带上',
    masked: '雷某甲在天水种花牛苹果，2022年把果园30亩包给侯某甲。老老板姓江，这周五我到于都来，您把存折带上',
  },
  {
    why: 'a stranger whose given name is that of a client',
    told: ['姜海涛', '何培元', '秦静怡'],
    text: '向静怡借款，和静怡是夫妻，经静怡同意，代静怡持股，连静怡都不知道，关于静怡的案子。海涛说前车司机叫仇海涛，线长许海涛也看见了。这是应培元要求写的，培元从海涛那里拿了钱',
    masked:
      '向秦某甲借款，和秦某甲是夫妻，经秦某甲同意，代秦某甲持股，连秦某甲都不知道，关于秦某甲的案子。姜某甲说前车司机叫仇某甲，线长许某甲也看见了。这是应何某甲要求写的，何某甲从姜某甲那里拿了钱',
  },
  {
    why: 'of a family whoever a title fits, and nobody beside whom he is told of',
    told: ['沈桂芳', '沈建华', '付春生', '付强', '侯三娃', '闫美丽'],
    text: '沈阿姨说建华不签字，桂芳也没办法。付强去年走了，老付头拿着钱。打井队的侯老板跟三娃是本家。美丽回了娘家，老闫不退彩礼。隋玉国 28800元，小隋（玉国侄子）9600元。戚老三签了字，老三不认',
    masked:
      '沈某阿姨说沈某乙不签字，沈某甲也没办法。付某甲去年走了，老付某头拿着钱。打井队的侯某老板跟侯某甲是本家。闫某甲回了娘家，老闫某不退彩礼。隋某甲 28800元，小隋某（隋某甲侄子）9600元。戚某甲签了字，戚某甲不认',
  },
  {
    why: 'whole, what a shop, an estate or a foreign firm is called',
    told: [
      '海南椰林湾旅业有限公司',
      '庞志勇',
      '湖北庞记卤味食品有限公司',
      '襄阳盛璟房地产开发有限公司',
      'Van der Laan Roses B.V.',
      '罗康寿',
    ],
    text: '椰林湾盖了木屋，庞记归志勇。她买的盛璟·江山赋，想把盛璟和电池厂一起告。Van der Laan没来，康寿看见章是康寿堂的。渔政所的陈队来过',
    masked:
      '甲公司盖了木屋，乙公司归庞某甲。她买的己公司，想把丙公司和电池厂一起告。丁公司没来，罗某甲看见章是戊公司的。渔政所的陈某甲队来过',
  },
  {
    why: 'a firm beside a court and a police station, where one works, and on its lorry',
    told: [],
    text: '澜屿向人民法院起诉，要求返还货款。澜屿和派出所都说不管，他在澜屿打工，他的车“鸿鹄汽运”撞了人',
    masked: '甲公司向人民法院起诉，要求返还货款。甲公司和派出所都说不管，他在甲公司打工，他的车“乙公司”撞了人',
  },
  {
    why: 'a firm up to where its name ends, and nobody by what it does',
    told: [
      '深圳市锐芯通电子有限公司',
      '宁国市天成橡塑制品有限公司',
      '舟山市宏舶船舶修造有限公司',
      '石家庄市速捷网约车服务有限公司',
      '信和诚会计师事务所',
      '成都锦味坊餐饮管理有限公司',
      '广州市番禺区大石街南浦花园业主委员会',
      '重庆市铜梁区巴川玻璃制品有限公司',
      '临沂市老孟家炒鸡店',
      '孟凡军',
    ],
    text: '锐芯通的采购说她在天成橡塑上班，船在宏舶修的。他开网约车，速捷不认，只有微信和送货单。泰和县康家的房子和岳西县房产不分。锦味坊春熙路店、南浦花园业委会和巴川的酒瓶，老孟的炒鸡店',
    masked:
      '甲公司的采购说她在乙公司上班，船在丙公司修的。他开网约车，丁公司不认，只有微信和送货单。泰和县康家的房子和岳西县房产不分。己公司春熙路店、庚小区业委会和辛公司的酒瓶，孟某甲的炒鸡店',
  },
  {
    why: 'a firm whose brand is a town, a word or a name too, up to where its trade begins',
    told: [
      '泉州兴业运输有限公司',
      '友谊包装材料（西安）有限公司',
      '合肥方正电气有限公司',
      '江阴市东方家具有限公司',
      '贵阳荣美明钢结构有限公司',
      '晋江市宏力大包装材料有限公司',
      '福瑞斯特钢结构有限公司',
      '盐城龙长五金制品有限公司',
    ],
    text: '兴业、宏力大均未到庭，友谊公司担保，方正愿意让利，东方公司得赶紧申报。荣美明老板跑路了，福瑞斯特不认账，龙长才垫了资，龙长员工小王知道',
    masked:
      '甲公司、己公司均未到庭，乙公司担保，丙公司愿意让利，丁公司得赶紧申报。戊公司老板跑路了，庚公司不认账，辛公司才垫了资，辛公司员工王某甲知道',
  },
  {
    why: 'words that could begin or end a name, beside those that do',
    told: ['孙立军', '尹凤霞'],
    text: '孙立军撞了她，后载其孙毛梓轩。后续找律师谈，打给原告农行卡，砼工已结清，患者肥胖。爸连浩浩都认不出，村西老井南4亩归东头老拐家。经巴合提介绍，叶尔兰和巴合提到了。周倩来了，尹凤霞老公老周没来',
    masked:
      '孙某甲撞了她，后载其孙毛某甲。后续找律师谈，打给原告农行卡，砼工已结清，患者肥胖。爸连小甲都认不出，村西老井南4亩归东头小乙家。经巴某甲介绍，叶某甲和巴某甲到了。周某甲来了，尹某甲老公老周某没来',
  },
  {
    why: 'heirs whose names are words too, where they get something as their brothers do',
    told: ['张民利', '张民选', '盖玉林'],
    text: '东屋归民利，西屋归民选。桐树五棵，民利三棵，民选两棵，欠的钱由民选还。村主任是民选的。他去老盖家吃饭，老人家不同意',
    masked:
      '东屋归张某甲，西屋归张某乙。桐树五棵，张某甲三棵，张某乙两棵，欠的钱由张某乙还。村主任是民选的。他去盖某甲家吃饭，老人家不同意',
  },
  {
    why: 'nobody whom the sentence clearly names stays because he is called like a verb, a term of statutes or a season',
    told: [],
    text: '店员小付愿意留下。监护人欠代光云三千。请交傅会计水生，水生动物不赔。姐夫解放来过，说的是解放前的房子。出纳谷雨转账两万',
    masked:
      '店员付某甲愿意留下。监护人欠代某甲三千。请交傅某甲会计水某甲，水生动物不赔。姐夫解某甲来过，说的是解放前的房子。出纳谷某甲转账两万',
  },
  {
    why: 'who is called by a title, in another cell than his name or beside him who is greeted so',
    told: ['郑胜弟'],
    text: '录音《与苟院长谈话》｜光盘｜院长苟建军承认收款\n居委会干部周敏华在场，居委会小周查看\n胜弟说是圣弟叫的。孟凡利、晏丽琼在，付凡利1万，他妈和丽琼都来了。谢教官、何幺娘不肯',
    masked:
      '录音《与苟某院长谈话》｜光盘｜院长苟某甲承认收款\n居委会干部周某甲在场，居委会小周某查看\n郑某甲说是郑某甲叫的。孟某甲、晏某甲在，付孟某甲1万，他妈和晏某甲都来了。谢某甲教官、何某甲幺娘不肯',
  },
  {
    why: 'foreigners with all of their names, and a firm that has the name of its owner',
    told: ['Henrik Lysgaard', 'Fjordhavn Seafood AS'],
    text: 'I talked to Marit Eide at Fjordhavn. Marit says no. Henrik, Lysgaard Agency ApS will pay Baltic Foods Sp. z o.o.',
    masked: 'I talked to 小乙 at 甲公司. 小乙 says no. 小甲, 丙公司 will pay 乙公司',
  },
  {
    why: 'who is called so beside an official, and what stands behind 昵称 and in a table',
    told: ['覃丽娟'],
    text: '询问人：韦志刚、莫小玲\n答：传菜的小韦。\n问：小韦全名叫什么？\n答：韦春艳。\n微信昵称：[萍水相逢]  起始时间：[2023-03-01]\n2\t鲁大庆\t476770\t400000\t76770\n3\t周小毛\t148960\t148960\t0',
    masked:
      '询问人：韦某甲、莫某甲\n答：传菜的小韦某。\n问：小韦某全名叫什么？\n答：韦某乙。\n微信昵称：[小甲]  起始时间：[2023-03-01]\n2\t鲁某甲\t476770\t400000\t76770\n3\t周某甲\t148960\t148960\t0',
  },
  {
    why: 'a word before a title is no surname, nor what somebody has done a name',
    told: ['潘晓琳', '应常青'],
    text: '原告及律师到庭，员工和经理都签了字，向老板要过三次钱，由应经理汇总。请女士先签字。送水师傅来过。原告曾催讨，原告曾承诺付款',
    masked:
      '原告及律师到庭，员工和经理都签了字，向老板要过三次钱，由应经理汇总。请女士先签字。送水师傅来过。原告曾催讨，原告曾承诺付款',
  },
  {
    why: 'a name ends where the sentence goes on',
    told: ['潘晓琳'],
    text: '刘艳与蒋俊系夫妻，卢旭生于1980年5月，宋芳男，45岁，马涛方便的话请回电话。证人吕梅证明恒昌电子有限公司没付款，杨伟任苏州恒信包装材料有限公司监事，楼下金鼎环保公司太吵',
    masked:
      '刘某甲与蒋某甲系夫妻，卢某甲生于1980年5月，宋某甲男，45岁，马某甲方便的话请回电话。证人吕某甲证明甲公司没付款，杨某甲任乙公司监事，楼下丙公司太吵',
  },
  {
    why: 'nothing of a name stays beside its pseudonym, and no word of the sentence goes with it',
    told: [],
    text: '李明1600、钟起发16300、曾宪林15700\n隔壁老侯（侯在友）还差我一千五百元\n9幢应卫平 鸡蛋2\n喊国栋国栋没应\n我和秋莲、赵爱爱在地里刨党参\n原告方乌云其木格、被告方郄振国在勘验记录上签字\n向岩温香之妻玉应罕收购茶叶\n未经玉喃同意使用玉喃的肖像\n后来罗红汇了款，由汤丽代收\n被询问人：方方圆　性别：男',
    masked:
      '李某甲1600、钟某甲16300、曾某甲15700\n隔壁老侯某甲（侯某甲）还差我一千五百元\n9幢应某甲 鸡蛋2\n喊国某甲没应\n我和秋某甲、赵某甲在地里刨党参\n原告方乌某甲、被告方郄某甲在勘验记录上签字\n向岩某甲之妻玉某甲收购茶叶\n未经玉某乙同意使用玉某乙的肖像\n后来罗某甲汇了款，由汤某甲代收\n被询问人：方某甲　性别：男',
  },
  {
    why: 'what has told there is no police station, and what stands above a sum nobody',
    told: ['郑明', '程小军'],
    text: '郑明派出所笔录，曹振华派出所笔录，住崇武镇。程小军在小程序下单\n姓名\t金额\n潘晓琳\t500',
    masked: '郑某甲派出所笔录，曹某甲派出所笔录，住崇武镇。程某甲在小程序下单\n姓名\t金额\n潘某甲\t500',
  },
  {
    why: 'two words side by side hold no client',
    told: ['于静', '应立', '向平', '江海'],
    text: '房屋位于静安区，应立即支付，向平台投诉，在浙江海宁。于静找应立，向平没来',
    masked: '房屋位于静安区，应立即支付，向平台投诉，在浙江海宁。于某甲找应某甲，向某甲没来',
  },
  {
    why: 'where the next word begins before a name ends, somebody else is meant',
    told: ['李明', '王平', '张建设', '班旭', '陈光', '陈光明'],
    text: '小李明天来签字，老王平时不喝酒，小张建设工程款没拿到，发小班旭合开了店。陈光明天还钱，陈光明日后再说',
    masked:
      '小李某明天来签字，老王某平时不喝酒，小张某建设工程款没拿到，发小班某甲合开了店。陈某甲明天还钱，陈某乙日后再说',
  },
  {
    why: 'a namesake of one client who has the surname of another',
    told: ['潘晓琳', '周牡丹'],
    text: '财务是潘牡丹',
    masked: '财务是潘某甲',
  },
  {
    why: 'another bank, hospital or office in the same town is no party',
    told: ['中国工商银行股份有限公司昆山支行', '如皋市人民医院', '江苏省苏州中学', '昆山市水务集团有限公司'],
    text: '中国银行昆山支行和招商银行昆山支行的流水，工行昆山支行的贷款。南通市第一人民医院，苏州中院，苏州中医院，昆山市水务局，昆山水务',
    masked:
      '中国银行昆山支行和招商银行昆山支行的流水，甲银行的贷款。南通市第一人民医院，苏州中院，苏州中医院，昆山市水务局，丙公司',
  },
  {
    why: 'a given name is one also where half of it makes a word with its neighbour',
    told: ['杨志远', '袁佳怡', '陈志强', '欧阳倩'],
    text: '借条上有志远的手印，今欠佳怡工程款，请小强补材料，下午和欧阳女士通了电话，杨同志来过',
    masked: '借条上有杨某甲的手印，今欠袁某甲工程款，请陈某甲补材料，下午和欧阳某甲女士通了电话，杨某同志来过',
  },
  {
    why: 'a party that is a bank or an insurer, by what everybody calls it',
    told: [
      '中国人寿财产保险股份有限公司苏州市中心支公司',
      '上海浦东发展银行股份有限公司苏州分行',
      '江苏昆山农村商业银行股份有限公司玉山支行',
    ],
    text: '人寿财险苏州中支辩称，在浦发银行办的卡，在昆山农商行贷了80万',
    masked: '甲保险公司辩称，在乙银行办的卡，在丙银行贷了80万',
  },
  {
    why: 'what is sold, and who owns the shop that is called like her',
    told: ['唐美兰', '南宁市青秀区兰姐螺蛳粉店'],
    text: '兰姐把螺蛳粉店转让了。\n品名\t数量\t单价\t金额\n马达\t3\t10\t30\n陈醋|50|12.5|625',
    masked: '唐某甲姐把螺蛳粉店转让了。\n品名\t数量\t单价\t金额\n马达\t3\t10\t30\n陈醋|50|12.5|625',
  },
  {
    why: 'words that begin like a surname are nobody, alone, behind a role or before a title',
    told: ['潘晓琳'],
    text: '证人苏醒后不能说话，证人严厉斥责了工人，付老板三万定金，祝老师节日快乐，小马达烧了，老方法不管用。予舒芬太尼口服\n遗产：田地、房屋、存款\n药名：桂圆\n名称\t数量\t单价\n章鱼\t5\t34',
    masked:
      '证人苏醒后不能说话，证人严厉斥责了工人，付老板三万定金，祝老师节日快乐，小马达烧了，老方法不管用。予舒芬太尼口服\n遗产：田地、房屋、存款\n药名：桂圆\n名称\t数量\t单价\n章鱼\t5\t34',
  },
  {
    why: 'whose surname makes a word with the one before, or whose name ends before a verb',
    told: ['潘晓琳'],
    text: '联系律师傅建国，业主任丽说不管了，房东方芳同意。保洁孙峰捡到钱包，货是上官文静签收的。老高向我借钱，小马上班迟到。材料：王海涛身份证',
    masked:
      '联系律师傅某甲，业主任某甲说不管了，房东方某甲同意。保洁孙某甲捡到钱包，货是上官某甲签收的。高某甲向我借钱，马某甲上班迟到。材料：王某甲身份证',
  },
  {
    why: 'an example names nobody',
    told: ['潘晓琳'],
    text: '潘晓琳问：假设张三把房子卖给李四，又卖给王五，房子归谁',
    masked: '潘某甲问：假设张三把房子卖给李四，又卖给王五，房子归谁',
  },
  {
    why: 'a real name belongs to who stands right before it',
    told: ['乌云其木格'],
    text: '就是乌云其木格，也是直行。\n押车的二小，大名郭俊义，他打的120',
    masked: '就是乌某甲，也是直行。\n押车的二小，大名郭某甲，他打的120',
  },
  {
    why: 'a shop and a yard are called what they are',
    told: ['阿坤龙虾馆', '鑫发废品收购站', '滕飞', '晋源泰电梯有限公司'],
    text: '阿坤龙虾馆和鑫发废品站被罚，给了滕飞行政拘留七天，晋源泰说刚保养过，项目很顺利，我们都叫他飞哥',
    masked: '甲店和乙站被罚，给了滕某甲行政拘留七天，丙公司说刚保养过，项目很顺利，我们都叫他滕某甲哥',
  },
  {
    why: 'who is half hidden by a bank, and a firm below 客户 that is called like a lake',
    told: ['潘晓琳', '宁波西湖服饰有限公司'],
    text: '旅客姓名：LI NA。收款方：潘*琳，王*琳转账\n客户\t数量\t金额\n西湖\t200\t7100',
    masked: '旅客姓名：小甲。收款方：潘某甲，王某甲转账\n客户\t数量\t金额\n甲公司\t200\t7100',
  },
  {
    why: 'of a family each is himself, and an old captain is nobody',
    told: ['宗小燕', '谢春生', '谢宇航', '恒拓建筑劳务有限公司', '海晟船舶修造有限公司'],
    text: '小燕和她姐大燕、前婆婆来了，当着老连长的面。老谢想卖车，车在谢宇航名下。盖“恒拓翠屏路项目部”印章，在海晟修船的时候',
    masked:
      '宗某甲和她姐小甲、前婆婆来了，当着老连长的面。老谢某想卖车，车在谢某甲名下。盖“甲公司翠屏路项目部”印章，在乙公司修船的时候',
  },
  {
    why: 'where somebody lives who writes in the chat of an estate',
    told: ['何丽娟'],
    text: '7-1102何丽娟：各位邻居，第3-201条\n1. 何丽娟 7-1102\n2. 卫东 9-804\n3. 3-1502 柯芳\n房号\t投诉人\n3-1-502\t尹凤霞',
    masked:
      '【地址1】何某甲：各位邻居，第3-201条\n1. 何某甲 【地址1】\n2. 卫某甲 【地址2】\n3. 【地址3】 柯某甲\n房号\t投诉人\n【地址4】\t尹某甲',
  },
  {
    why: 'a party stays a person whatever his name ends in, and a branch belongs to its firm',
    told: ['舒扬', '张掖市宏远商贸有限公司'],
    text: '家长：舒建社\n主持：强建社（总监）\n收件人: 苑红霞-人力资源部\n舒扬诉阴晓峰公司决议效力确认纠纷\n被告：北京悦塑源健身服务有限公司\n被告北京悦塑源健身服务有限公司朝阳第三分公司未到庭',
    masked:
      '家长：舒某乙\n主持：强某甲（总监）\n收件人: 苑某甲-人力资源部\n舒某甲诉阴某甲的公司决议效力确认纠纷\n被告：甲公司\n被告甲公司朝阳第三分公司未到庭',
  },
  {
    why: 'a person keeps his own pseudonym beside the firm that is called after him, and who has a trade in English is a firm',
    told: ['潘晓琳'],
    text: '毛德旺是昆山毛德旺农业有限公司的法定代表人，毛德旺签了字。真正买家是Ravi Handloom，我们跟他只有PI',
    masked: '毛某甲是甲公司的法定代表人，毛某甲签了字。真正买家是乙公司，我们跟他只有PI',
  },
  {
    why: 'whoever is named in letters is himself in capitals, in another order, without a middle name and in a file',
    told: ['Rogelio Bautista Manalo', '昆山润舶船舶代理有限公司'],
    text: 'From: Alvin Teo / Straits Beacon Chartering\nPatient MANALO ROGELIO BAUTISTA, signed Rogelio Manalo. MR SUN JIAKUI MOB。孙家奎说2.5 PCT STRAITS BEACON, ManaloRogelio_0320.pdf',
    masked: 'From: 小乙 / 甲公司\nPatient 小甲, signed 小甲. MR 孙某甲 MOB。孙某甲说2.5 PCT 甲公司, 小甲_0320.pdf',
  },
  {
    why: 'a ship leads to its owner, and a name before a trade is a firm, but no word, place or platform',
    told: ['张和发'],
    text: 'M/V "CORAL HERON" left Zhangjiagang. CORAL HERON was hired by Southbay Marine, not on Tmall & Douyin. Vessel: TBN, Project Polar, Porto Alegre',
    masked:
      'M/V "【船号1】" left Zhangjiagang. 【船号1】 was hired by 甲公司, not on Tmall & Douyin. Vessel: TBN, Project Polar, Porto Alegre',
  },
  {
    why: 'Mr. Kuang may be any 邝, but not Vivian Kuang who writes, and Ruan Zhiyuan is the only 阮',
    told: ['邝永祥', '费尔特精密传动(太仓)有限公司'],
    text: 'From: Vivian Kuang\nDear Ruan Zhiyuan, our boss Mr. Kuang agrees, and Feldt Taicang does. 邝永祥，邝颖欣，阮律师',
    masked: 'From: 小甲\nDear 阮某甲, our boss Mr. 邝某 agrees, and 甲公司 does. 邝某甲，邝某乙，阮某甲律师',
  },
  {
    why: 'no client in 管理和发展, 中国华电 or a paragraph that begins below, and none left out',
    told: ['张和发', '李国华', '向华', '高明'],
    text: '管理和发展，中国华电来函，中华人民共和国的法院。向华为他儿子担保，和发还了钱。今天登高\n\n　　明天下山',
    masked:
      '管理和发展，中国华电来函，中华人民共和国的法院。向某甲为他儿子担保，张某甲还了钱。今天登高\n\n　　明天下山',
  },
]

// Each case gets its own rules and its own state, so the counting starts at 甲 again and a case can
// be moved or run alone. Many texts hold a trap beside the hit: 建国管生产 has to become 俞某甲管生产, while
// 建国以来 in the next sentence has to stay as it is. Whoever shortens a text should keep both halves,
// since a rule that replaces too much passes the first half and one that replaces too little
// passes the second.
for (const { why, told, text, masked } of cases) {
  // The phrase in why becomes the title and reads on from the sentence at the head of these tests,
  // so a failure tells which rule broke before anybody reads the Chinese. Both directions are
  // checked in one test, masking first. A failed expect throws, so as long as the masked text is
  // wrong the run tells nothing about the way back. After a deliberate change of a rule the
  // expected text has to be brought in line before the second comparison means anything.
  test(why, () => {
    // One object serves joinNames and beginPass, so both work from the same told names. These
    // don't go in as the user wrote them: maskTermsForNames makes the force terms out of told.
    // Where told is empty, as in the case of 李娜 and 王平 without their neighbour 周庆华 it would be,
    // whoever is replaced has to be found by the text alone. redact stays empty throughout, so no
    // replacement that a case expects can be owed to it.
    const rules = {
      force: maskTermsForNames(told),
      redact: [],
      // includes compares whole strings, so a term has to be listed exactly as it is asked for.
      // findBareNames, for one, asks with three characters cut from the text, and 远景规 is such a
      // cut: it begins 远景规划, which has to stay although 远景 is the brand of a party. Other entries
      // make a case harder instead of easier: 查工 and 中医院 count as vocabulary here, and yet 查工 has
      // to become 查某甲工 and 中医院 has to become 甲医院. The list holds for the whole table, so a new
      // term can turn cases far from the one it is meant for.
      isStatuteVocabulary: (term: string) =>
        ['远景规', '早高峰', '高峰期', '中医院', '残联', '精神卫生', '查工'].includes(term),
    }
    // joinNames comes first because beginPass looks for parties in its result, and both get the
    // same rules. The joined text goes no further than this call: masking below works on the text
    // as the case has it. The list and the map are created anew for each case, so nothing can pass
    // from one case to the next through them. Sharing one map between the cases would tie their
    // results to the order in which they run.
    const state = beginPass(joinNames(text, rules), rules, [], new Map())
    // The text goes in as the case has it, not as joinNames returned it, so the marks around a
    // name have to survive: **陈静** leaves as **陈某甲**, asterisks included. beginPass, maskText and
    // restoreText belong together and need the same state, in this order. A label means something
    // only within its own pass: 甲公司 is a seller of farm supplies from 赣州 in one case and a maker
    // of building materials from 昆山 in another, so the state of another text would bring back the
    // wrong party.
    const sent = maskText(text, state)
    // The whole string is compared, so a name that stays behind fails a case just as a word that
    // leaves by mistake does. Some cases are there for the second alone: with 向东升 told, a text
    // about 向律师咨询 and 外卖小哥 has to come out unchanged. The label is written in ordinary characters
    // even where the text isn't: ⽅翠萍, copied from a PDF in look-alike characters, becomes 方某甲, and
    // 歐陽慧蘭 becomes 欧阳某甲, while 匯款 beside her keeps its traditional form.
    expect(sent).toBe(masked)
    // Going back has to yield the user's text character by character, with its misspellings. One
    // label often covers several writings: in the case of 赵文斌 the label 赵某甲 stands four times, for
    // Zhao, Zhao Wenbin, Kevin Zhao and Kevin, and each has to return in its own place. A table
    // with one name per label couldn't do that. The same holds for 昆山泓泰建材有眼公司, which leaves as 甲公司
    // and has to come back with the scanner's 眼, not with the 限 that the told name has.
    expect(restoreText(sent, state)).toBe(text)
  })
}

// Bold marks may cut a number anywhere, so its digits have to be read across them: 138 and
// 00138000 make 13800138000, and so do 1380013 and 8000. Reading across marks must not go too far,
// though. 2023 and 2024 touch in the same way and would make eight digits in a row, but they are
// two years, and the two asterisks in 6222**1234 hide digits and mark nothing as bold.
test('a telephone number of which half is bold is replaced, and two years beside each other stay', () => {
  // With nothing told, nothing to redact and no term that counts as vocabulary of statutes, the
  // text alone has to give the number away. A failure here therefore lies in how digits and marks
  // are read, not in a name or a list. The predicate takes no argument since its answer is the
  // same for whatever term is asked.
  const rules = { force: [], redact: [], isStatuteVocabulary: () => false }
  // Unlike in the table above, the constant holds what joinNames returns, and both calls below
  // work on that. The user's own writing, with asterisks inside the telephone number, isn't kept
  // in a variable, so this test makes no claim about restoring it. The two writings of one number
  // are split at different places, after three digits and after seven, so that a rule for a single
  // pattern of bold type wouldn't be enough.
  const text = joinNames('电话**138**00138000，1380013**8000**。**2023**2024两年，卡号6222**1234', rules)
  // Both writings have to get the label 【手机号1】. If the second were 【手机号2】, a reader of the masked
  // text would take one telephone for two. No asterisk may stay beside the label either, whether
  // the marks stood around the first three digits or around the last four. The rest has to come
  // out as it went in: the years keep their bold marks, and the card number keeps its asterisks
  // although 卡号 stands right before it.
  expect(maskText(text, beginPass(text, rules, [], new Map()))).toBe(
    '电话【手机号1】，【手机号1】。**2023**2024两年，卡号6222**1234',
  )
})

// What the pass isn't sure of ends up in doubts, and a question about an ordinary word costs the
// user's patience and hides the questions that matter. So the list has to be empty here, not
// merely short. The test looks at doubts alone. It doesn't tell whether one of these words would
// be replaced without a question, which is for the table above to show.
test('nobody is asked about words that only stand where a name could', () => {
  // These rules are the base only: the force list is empty here and is exchanged in the call
  // below, where the told name goes in. redact and the predicate are used as they stand. As no
  // term counts as vocabulary of statutes, no word of the text can be spared because a statute has
  // it. Each has to be recognised as a word in some other way.
  const rules = { force: [], redact: [], isStatuteVocabulary: () => false }
  // The phrases are picked for characters that are surnames as well: 辛 in 辛苦, 龙 in 龙门铣床, 池 in 池壁,
  // 祖 in 祖传, 蓝 in 蓝莓干, 官 in 官方. Behind most of them stand one or two characters, just as a given
  // name would. Others tempt in the middle of a phrase, such as 富汗玉 within 阿富汗玉, or look like a
  // form of address, such as 家姐. To guard against another false question, add its phrase here,
  // with enough of the sentence around it to show what it means.
  const text =
    '辛苦你帮我订票。设备为二手数控龙门铣床，用奶奶的手机在快手上打赏了4.3万。撞到池壁，祖传玉镯和蓝莓干寄来了，送检的是阿富汗玉。国庆节前家姐来过，他在长沙酒驾，官方旗舰店不退'
  // force stands behind the spread because the later key wins; in front of it, the empty list of
  // rules would take its place. 冯国庆 is told on purpose: his given name is also the beginning of
  // 国庆节, so the text seems to speak of a client and yet means the holiday. beginPass alone fills
  // doubts, hence no call of maskText. toEqual is needed since toBe compares arrays by identity,
  // and a new empty array is never the same one.
  expect(beginPass(text, { ...rules, force: maskTermsForNames(['冯国庆']) }, [], new Map()).doubts).toEqual([])
})

// Two clients share a surname, and the text says 刘总 and 老刘 without telling which of them is meant.
// Guessing would pin the words or acts of one on the other, so the label keeps the gap open:
// surname and 某, without 甲 or 乙. The second half of the test is about answers, where a plain 刘某 is
// a common way to write about a stranger and must not be turned into a client.
test('whoever may be any of several stays as unclear as the text has him, and is nobody in an answer', () => {
  // It takes both names to make the surname unclear. Where the table tells only 周庆华, 老周 becomes
  // 周某甲, the client himself, and loses his 老. With 刘建国 and 刘卫东 both told, 老刘 could be either, so
  // he gets no 甲 or 乙 and the 老 stays. Drop one of the two names here and the test no longer asks
  // what its title says.
  const rules = { force: maskTermsForNames(['刘建国', '刘卫东']), redact: [], isStatuteVocabulary: () => false }
  // Both full names come first, so both clients have a label of their own before the short forms
  // appear. The short forms are of two kinds, one with a title behind the surname and one with 老
  // before it, since 某 has to be put in at a different place: 刘某总, but 老刘某. Nothing in the
  // sentences hints at which client is meant, and a word such as 老板 beside one of the names could
  // change that.
  const text = '刘建国和刘卫东都签了字。刘总没来，老刘说不知情'
  // One state serves the whole test up to the longer text at its end: masking, the look at doubts,
  // the way back for the user's own text, and the way back for two answers. That mirrors a talk in
  // which several answers come to one text. It also means that a call which spoiled the state
  // would show in the expectations after it.
  const state = beginPass(text, rules, [], new Map())
  // The result is kept because it is needed twice, once for the comparison and once as the input
  // of restoreText. Masking has to come before any restoring: what an answer may get back depends
  // on which labels have gone out, and here these are 刘某甲, 刘某乙, 刘某总 and 老刘某.
  const sent = maskText(text, state)
  // Traced through the sentence, 刘建国 gives 刘某甲 and 刘卫东 gives 刘某乙, in the order in which they were
  // told. 刘总 gives 刘某总 and 老刘 gives 老刘某, each with 某 right behind the surname and with its title
  // or its 老 untouched. A reader of the masked text can see that 刘某总 is one of the family name 刘
  // and can't tell more, which is as much as the original tells.
  expect(sent).toBe('刘某甲和刘某乙都签了字。刘某总没来，老刘某说不知情')
  // Being unclear isn't the same as being in doubt. That 刘总 is a person is plain, and the label
  // already says that nobody knows which one, so there is nothing left to ask the user. Were the
  // two kept apart less strictly, each text with two clients of one surname would raise a question
  // about every short form in it.
  expect(state.doubts).toEqual([])
  // On the way back the 某 that was put in has to go again: 刘某总 becomes 刘总 and 老刘某 becomes 老刘.
  // Neither may be filled up to 刘建国 or 刘卫东, since the user's text never said that. The numbered
  // labels, in contrast, return as the full names, because those are what stood there.
  expect(restoreText(sent, state)).toBe(text)
  // An answer is a new text, so restoring can't go by the places where the labels stood; it has to
  // go by the labels themselves. 刘某总 was sent and becomes 刘总, 刘某甲 was sent and becomes 刘建国. The
  // last 刘某 stays although the same two characters begin both of the others: alone, without 总
  // behind it or 老 before it, it was never handed out, so it names nobody of this text.
  expect(restoreText('刘某总和刘某甲应当到庭，刘某也要到庭', state)).toBe('刘总和刘建国应当到庭，刘某也要到庭')
  // Published judgments write their parties as 刘某 or 甲公司, and an answer may well cite one. Neither
  // label belongs to this pass: 刘某 only left with 总 or 老 beside it, and the text has no company at
  // all. So the sentence has to come through untouched. Cutting the 某 out here would leave 刘诉甲公司
  // and make the cited stranger look like one of the clients.
  expect(restoreText('刘某诉甲公司一案可以参照', state)).toBe('刘某诉甲公司一案可以参照')
  // Where the text has a 刘某 of its own, 刘总 isn't he.
  const judgment = `${text}。另案被告刘某已还款`
  // The longer text gets a pass of its own, since the state above was made without the sentence
  // about the other case. There the text itself writes 刘某, so 刘某总 would look as if it belonged to
  // that defendant, and the way back couldn't tell the user's own 某 from the one put in. A second
  // 某 keeps them apart: 刘总 leaves as 刘某某总. toContain looks at this one place only and says nothing
  // about the rest of the sentence.
  expect(maskText(judgment, beginPass(judgment, rules, [], new Map()))).toContain('刘某某总没来')
})

// A village and its committee are one party but two wordings, and an answer picks whichever suits
// its sentence: one sues the committee, while the people live in the village. Restoring therefore
// can't put one fixed name in place of the label. The label has to stand for the village's name,
// with the words of the office left to the answer.
test('an answer names the village or its committee, as the model does', () => {
  // Only the committee is told, by its full name. That the bare village is the same party has to
  // be worked out from 上坪村村民委员会, whose beginning is the name of the village. Telling 上坪村 as well
  // would hand over the very link that is tested here.
  const rules = { force: maskTermsForNames(['上坪村村民委员会']), redact: [], isStatuteVocabulary: () => false }
  // Both wordings occur, the village first and the committee second, with different things said of
  // each: one has dug a well, the other hasn't met. So the pass has seen the short form and the
  // long one before an answer comes, and neither can be dismissed as a wording that is foreign to
  // the text.
  const text = '上坪村挖了井，上坪村村民委员会没开会'
  // The text goes in without joinNames, as in the other tests with plain sentences that have no
  // marks or line breaks within a name. The state has to be kept in a variable, because the
  // masking and the restoring below both need it and a second beginPass would start anew.
  const state = beginPass(text, rules, [], new Map())
  // The masked text is dropped on purpose. The call stands here because an answer follows only
  // after a text has been sent, and restoreText is to meet the state as it is by then. Taking the
  // line out as useless would test an order of calls that no talk has, with labels that nobody has
  // been given yet.
  maskText(text, state)
  // 甲村村民委员会 has to become 上坪村村民委员会, and 甲村 alone has to become 上坪村. With the told name put in for
  // 甲村 each time, the first would end in 村民委员会村民委员会, and the second would give the committee
  // villagers to represent it. The answer has both wordings in one sentence, so a rule that
  // settles on one of them for the whole answer fails here too.
  expect(restoreText('应当起诉甲村村民委员会，由甲村的村民代表作证', state)).toBe(
    '应当起诉上坪村村民委员会，由上坪村的村民代表作证',
  )
})
