import { expect, test } from 'vitest'
import { measureCpu } from '../base/testCpu'
import { createMaskState, maskText } from './masking'

const cases = [
  {
    why: 'no address goes over a question mark, in whatever font',
    text: '管辖 岳塘区?注册地在湘潭市岳塘区芙蓉东路97号',
    masked: '管辖 岳塘区?注册地在【地址1】',
  },
  {
    why: 'a telephone as it is spoken, and an account between quotation marks',
    text: '一三八，零零一三，八零零零，微信叫“qin_88”。一、三、五、七、九、二、四、六、八、一、三',
    masked: '【手机号1】，微信叫“【微信1】”。一、三、五、七、九、二、四、六、八、一、三',
  },
  { why: 'the word before an address stays', text: '住所地：北京市海淀区学院路1号，', masked: '住所地：【地址1】，' },
  {
    why: 'an address ends with its field',
    text: '{"住址":"北京市海淀区学院路1号","欠款":"5元"} 住址：北京市海淀区学院路1号\\n欠款：5元',
    masked: '{"住址":"【地址1】","欠款":"5元"} 住址：【地址1】\\n欠款：5元',
  },
  {
    why: 'and at a blank, unless more of its kind follows',
    text: '俺住周口市淮阳区王店乡陈老家村 我叫啥恁知道 别打字。住址：杭州市西湖区 文三路12号 3幢201室 身份证号码 另附',
    masked: '俺住【地址2】 我叫啥恁知道 别打字。住址：【地址1】 身份证号码 另附',
  },
  { why: 'and with its cell', text: '| 住址 | 北京市海淀区学院路1号 | 5元 |', masked: '| 住址 | 【地址1】 | 5元 |' },
  {
    why: 'the house that is let, but no city or road',
    text: '将位于北京市朝阳区阜通东大街6号院3号楼1702室的房屋出租，工厂位于广州市天河区中山大道旁',
    masked: '将位于【地址1】的房屋出租，工厂位于广州市天河区中山大道旁',
  },
  {
    why: 'addresses in running text, up to the house',
    text: '住所地（台州市路桥区路南街道59号），地址是南京市鼓楼区中山路10号，房子：长沙市岳麓区麓山路12号1104室，住所：苏州工业园区星湖街328号',
    masked: '住所地（【地址1】），地址是【地址3】，房子：【地址4】，住所：【地址2】',
  },
  {
    why: 'a home in an autonomous county, in a banner and of a division begins with its whole place, but no court does',
    text: '住都安瑶族自治县高岭镇弄池屯23号，在新巴尔虎右旗阿木古郎镇克尔伦街12号开店，住第八师石河子市北泉镇12连5栋301室，家在大厂回族自治县夏垫镇北坞村二组，融水苗族自治县人民法院，旗下公司',
    masked: '住【地址1】，在【地址2】开店，住【地址4】，家在【地址5】，融水苗族自治县人民法院，旗下公司',
  },
  {
    why: 'what is done with the house stays',
    text: '位于厦门市思明区湖滨南路388号一层商铺出租给乙方使用，他在成都市武侯区人民南路四段27号1栋2单元1803室租房',
    masked: '位于【地址1】商铺出租给乙方使用，他在【地址2】租房',
  },
  {
    why: 'an address begins and ends with its words, also behind a verb or an emoji',
    text: '其在昆山有固定住处：昆山市玉山镇长江中路88号。查封昆山市玉山镇长江中路88号，名下人民路128号3幢502室，📍学院路9号，租赁恒大绿洲32栋2701，在建设路12号租了厂房',
    masked:
      '其在昆山有固定住处：【地址1】。查封【地址1】，名下【地址2】，📍【地址3】，租赁【地址5】，在【地址4】租了厂房',
  },
  {
    why: 'an address up to its last part, and one abroad',
    text: '象山县丹东街道北口弄12号楼，城阳区正阳中路147号丁1301，瓯海区古岸路188号B区2号库，at Strandgaten 41, 5004 Bergen。地址：Warehouse 14, Street 23B, Dubai, UAE\nSee Clause 12, 2000 Dollars。2号库存不足',
    masked: '【地址2】，【地址3】，【地址4】，at 【地址5】。地址：【地址1】\nSee Clause 12, 2000 Dollars。2号库存不足',
  },
  {
    why: 'what somebody has hidden or seen a part of, and cards in a list',
    text: 'juan***@qq.com，车牌尾数“湘H3K7”，尾号4410、0926、7783，建设银行(0938)，中国银行（2018）12号文，第652801120240000317号',
    masked:
      '【邮箱1】，车牌尾数“【车牌1】”，尾号【编号1】、【编号2】、【编号3】，建设银行(【账号1】)，中国银行（2018）12号文，第652801120240000317号',
  },
  {
    why: 'an address with all that tells the place, but nothing smaller than a flat, and no word of the sentence',
    text: '江汉区前进四路88号负一层B-17号铺转让，租黄浦区永年路149弄16号底层前客堂居住，青秀区民族大道1099号3号厂房验收，住铁西区兴华南街31号甲2门开店，鼓楼区中山路10号502室客厅漏水，3号厂房验收',
    masked: '【地址1】转让，租【地址2】居住，【地址3】验收，住【地址4】开店，【地址5】客厅漏水，3号厂房验收',
  },
  {
    why: "a town is nobody's home",
    text: '住金乡县化雨镇，住址：吉安市井冈山经济技术开发区，住金乡县化雨镇前街12号',
    masked: '住金乡县化雨镇，住址：吉安市井冈山经济技术开发区，住【地址1】',
  },
  {
    why: 'plates as somebody says them, but no decision, no goods and no model',
    text: '车号是黑A 6T9 52，沪市监徐处〔2024〕042023001876号，第410184120230317号认定书，商品编号9507100010，是HS-320不是HS-230',
    masked:
      '车号是【车牌1】，沪市监徐处〔2024〕042023001876号，第410184120230317号认定书，商品编号9507100010，是HS-320不是HS-230',
  },
  {
    why: 'the telephone behind its address',
    text: '地址、电话：昆山市玉山镇长江中路88号0512-57331268',
    masked: '地址、电话：【地址1】【电话1】',
  },
  {
    why: 'a free trade zone',
    text: '住所地：中国（上海）自由贸易试验区世纪大道1号',
    masked: '住所地：【地址1】',
  },
  {
    why: 'no address',
    text: '居住在北京市，居住区配套建设的社区服务设施，住宿费以及省人民政府批准的收费，居住密集区域配套',
  },
  {
    why: 'a sure word before it goes first',
    text: 'QQ：13812345678 微信号zhang_san88',
    masked: 'QQ：【QQ1】 微信号【微信1】',
  },
  {
    why: 'a number that fails one check is tried by the next',
    text: '622202100111624570 6222021001116245702',
    masked: '622202100111624570 【银行卡1】',
  },
  {
    why: 'by whatever something is found, but no model, standard or day',
    text: '柜号TCKU3048217，PO NH-24-0317，卡尾号3307，型号KR-80B，标准DBJ14-022-2003，8月17号20241支',
    masked: '柜号【编号1】，PO 【编号3】，卡尾号【编号2】，型号KR-80B，标准DBJ14-022-2003，8月17号20241支',
  },
  {
    why: 'as they are written in Hong Kong and Taiwan',
    text: '身分證字號：A123456789，TEL 04-2496-3381，香港身份證號碼 Z683365(5)，手機: 9128 6123',
    masked: '身分證字號：【身份证1】，TEL 【电话1】，香港身份證號碼 【身份证2】，手機: 【电话2】',
  },
  {
    why: 'of an order, a letter of freight, a notary and a forest, but no case',
    text: '护照EJ4471920，PO HF-20881，（2019）辽沈诚证民字第4172号，海林证字(2009)第04417号，（2024）苏06民终2817号，RMB1000000，order 10000 pcs, order 2026-09-01, Order MD-4471',
    masked:
      '护照【证件号1】，PO 【编号1】，【权证号1】，【权证号2】，（2024）苏06民终2817号，RMB1000000，order 10000 pcs, order 2026-09-01, Order 【编号2】',
  },
  {
    why: 'of an electric bicycle and of whoever writes, and what is too long for a sum',
    text: '驾驶徐州A308517号电动自行车，账号：tongtong_0917，型号：abc-2000，发票24452000000038162947',
    masked: '驾驶【车牌1】号电动自行车，账号：【账号1】，型号：abc-2000，发票【编号1】',
  },
  {
    why: 'the flats by which neighbours call each other, but no day',
    text: '3-1702 业主：收到\n@3-1702 好的\n他住同楼401，住院30天，10-12 会议：改期',
    masked: '【地址1】 业主：收到\n@【地址1】 好的\n他住同楼【地址2】，住院30天，10-12 会议：改期',
  },
  {
    why: 'extensions, and accounts that only look like one, but no sum, file or program',
    text: '分机8016，0755-26551234转802，0755-26551235转500元给他，加tongtong0416或beijia_0411，账号尾数6093，金额尾数500元，护照（号码E12345678），level_0123.txt，sha256',
    masked:
      '分机【电话3】，【电话1】，【电话2】转500元给他，加【账号1】或【账号2】，账号尾数【编号1】，金额尾数500元，护照（号码【证件号1】），level_0123.txt，sha256',
  },
  {
    why: 'telephones in any groups, and of other countries',
    text: '电话13826 047 715，+49 491 555 0142，拨打12345，电话会议1小时',
    masked: '电话【手机号1】，【电话1】，拨打12345，电话会议1小时',
  },
  {
    why: 'the numbers of contracts and letters, but no case, standard or statute',
    text: '合同编号：SL-QZ-2023-044，警告单编号JG-2024-031、JG-2024-044，（2024）宁贺律函字第061号，（2024）苏06民终2817号，标准编号GB/T-19001，国发〔2024〕5号',
    masked:
      '合同编号：【编号1】，警告单编号【编号2】、【编号3】，【编号4】，（2024）苏06民终2817号，标准编号GB/T-19001，国发〔2024〕5号',
  },
  {
    why: 'signs and blanks typed wide',
    text: '电话：010－65551234，138　1234　5675，zhang.san＠example.com，２０２４年３月１日—５日',
    masked: '电话：【电话1】，【手机号1】，【邮箱1】，２０２４年３月１日—５日',
  },
  {
    why: 'the loans of a bank, and contracts of a year',
    text: '编号：苏银昆借字（2024）第4297号，合同编号：HT〔2023〕650号，订单编号：20230406-8959，国发〔2024〕5号',
    masked: '编号：【编号1】，合同编号：【编号2】，订单编号：【编号3】，国发〔2024〕5号',
  },
  {
    why: 'a number that is called by its name may hold a slip',
    text: '身份证号：510107198803022624，统一社会信用代码91330106MA2B0C4K3X，卡号6217 0033 2000 1234 567',
    masked: '身份证号：【身份证1】，统一社会信用代码【信用代码1】，卡号【银行卡1】',
  },
  {
    why: 'identity numbers in any groups, mistyped, and of the last century',
    text: '他的330182 19780312 4411，3301 8219 7803 1244 1X，身份证号 3301 8219 7803 1244 11，老证330182780312441，2021 2019 2012 2012 20年',
    masked: '他的【身份证1】，【身份证2】，身份证号 【身份证1】，老证【身份证3】，2021 2019 2012 2012 20年',
  },
  {
    why: 'homes without a town or a street, but no standard',
    text: '住桃花坞大街218弄6号302室，系柳树沟村三组人，依据GB50300-2013验收',
    masked: '住【地址1】，系【地址2】人，依据GB50300-2013验收',
  },
  {
    why: 'a policy, a container, an order, a patent, a trailer and the end of a card',
    text: '保单PZDQ20243702001196，柜号TGHU6142087，RB24-0311，专利202110834527.4，鲁H93D5挂，黑01-73652、黑01-73688，工行6621转出，工行2024年',
    masked:
      '保单【编号3】，柜号【编号1】，【编号2】，专利【专利号1】，【车牌3】，【车牌1】、【车牌2】，工行【账号1】转出，工行2024年',
  },
  {
    why: 'an address to its last part, and the street alone',
    text: '住青岛市城阳区春阳路266号9号楼2单元401户，朝阳南大街618号尚品家园9-1-1102，中山市东区街道兴中道18号之一802，厦门市思明区望海路23号302单元。春阳路这套房子，人民路5号302户主',
    masked: '住【地址1】，【地址2】，【地址3】，【地址4】。春阳路这套房子，【地址5】户主',
  },
  {
    why: 'ships, wallets, accounts and numbers in words, but no goods',
    text: '皖芜顺货2867撞了苏泰州货60315，苏州到货2000件。加他微信，gmj_zunyi88，电话一三五八六五四零七一九，write to a@b.games. See the WeChat messages',
    masked:
      '【船号1】撞了【船号2】，苏州到货2000件。加他微信，【账号1】，电话【手机号1】，write to 【邮箱1】. See the WeChat messages',
  },
  {
    why: 'the registered home',
    text: '户籍地四川省绵阳市涪城区1号，户籍地县级人民政府',
    masked: '户籍地【地址1】，户籍地县级人民政府',
  },
  {
    why: 'a card as it is printed, and four years',
    text: '6222 0210 0111 6245 702，2020 2021 2022 2023',
    masked: '【银行卡1】，2020 2021 2022 2023',
  },
  {
    why: 'telephones as people write them',
    text: '138-3128-7745、+8613612345678、138 0013 8000、(010)62345678、0755-26788899-806，01062345678',
    masked: '【手机号1】、【手机号2】、【手机号3】、【电话1】、【电话2】，01062345678',
  },
  {
    why: 'cards with a slip, telephones in other groups, certificates',
    text: '卡号是6222 0210 0111 6245 703，手机1599 1234 567，京（2020）海淀区不动产权第0012345号，证件号码：E12345678',
    masked: '卡号是【银行卡1】，手机【手机号1】，【权证号1】，证件号码：【证件号1】',
  },
  { why: 'plates', text: '车牌冀A·12345、京A12345，京a12345', masked: '车牌【车牌1】、【车牌2】，京a12345' },
  { why: 'codes in small letters', text: '91350100m000100y43 d2143569-x', masked: '【信用代码1】 【机构代码1】' },
  {
    why: 'addresses of machines, and numbers of sections',
    text: '192.168.1.20，1.2.3.4，1.2.3.4.200',
    masked: '【IP1】，1.2.3.4，1.2.3.4.200',
  },
  {
    why: 'official sources can be looked up',
    text: 'https://flk.npc.gov.cn/detail?id=1 https://a.example/13800138000/x https://a.example',
    masked: 'https://flk.npc.gov.cn/detail?id=1 【网址1】 https://a.example',
  },
  {
    why: 'the account goes before the securities account',
    text: '股东账户：0123456789，股东账户：A123456789，帳號6217 0010 7000 1234，帐号：9070 1070 2000 1234，账号1102 0206 0900 0123 456',
    masked: '股东账户：【账号1】，股东账户：【证券账户1】，帳號【银行卡1】，帐号：【账号2】，账号【账号3】',
  },
  {
    why: 'weak shapes need their word, once',
    text: '护照号码：E12345678，E12345678，E12345679，发票号300000，共300000元，300000',
    masked: '护照号码：【证件号1】，【证件号1】，E12345679，发票号【发票号1】，共300000元，【发票号1】',
  },
  {
    why: 'a known number in the lines of a bank and in a list, but no fraction',
    text: '账号9070107020001234，发票号300000\n2023-05-01,9070107020001234,800\n1.9070107020001234，单价1.300000',
    masked: '账号【账号1】，发票号【发票号1】\n2023-05-01,【账号1】,800\n1.【账号1】，单价1.300000',
  },
  {
    why: 'sums as long as a telephone or an account number',
    text: '注册资本15000000000元，收入13912345678.55 元，¥13500000000，存入监管账户300000000元，资金账户120000000.00元，电话13800138000元旦停用',
    masked:
      '注册资本15000000000元，收入13912345678.55 元，¥13500000000，存入监管账户300000000元，资金账户120000000.00元，电话【手机号1】元旦停用',
  },
  {
    why: 'what the case is about',
    text: '（2023）京01民终123号，2023年5月10日，3,260,000元，第1179条，北京市海淀区人民法院',
  },
  { why: "a picture's address", text: 'kestrane-att://3f1d0000-0000-4000-8000-a13812345678' },
]
for (const { why, text, masked = text } of cases) {
  test(`${text}: ${why}`, () => {
    expect(maskText(text, createMaskState())).toBe(masked)
  })
}

test('a long run of blanks costs nothing', () => {
  const text = `账号${' '.repeat(20_000)}住址${' '.repeat(20_000)}`
  // A search that began anew at each blank would take minutes.
  expect(measureCpu(() => maskText(text, createMaskState()))).toBeLessThan(2000)
})
